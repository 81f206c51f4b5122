import { chooseLanguage } from '../core/languages/languages';
import { settingsManager } from '../managers/SettingsManager';
import { type Config, create } from '../platform/ui/Component';
import { Viewport } from './Viewport';

/** Puts the frame of the application on the page, with its first screen. */
export async function showViewport(screens: Pick<Config<Viewport>, 'routes' | 'home'>): Promise<void> {
  await chooseLanguage(settingsManager.getUserSetting('language'));
  const viewport = create(Viewport, screens);
  document.body.append(viewport);
  await viewport.open();
}
