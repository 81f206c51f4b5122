/*
 * Shows a menu whose entries carry either the path of a document or a marker for fetching the
 * documents anew. The chosen value goes to `choose`, which checks for a network where one is
 * needed, and then refreshes or opens the document.
 */
import { addressOf } from '../core/http';
import { backupRestoreManager, trafficRules } from '../managers/BackupRestoreManager';
import { deviceType, isPhone } from '../platform/phone/device';
import { openAddress } from '../platform/phone/handOff';
import { create } from '../platform/ui/Component';
import { alert } from '../platform/ui/messageBox';
import { MenuSelectionPanel } from '../platform/ui/pickers/MenuSelectionPanel';
import { requireNetwork } from './requireNetwork';
import { run } from './run';

const documents = [
  { text: 'תקנות התעבורה', value: trafficRules.regulations },
  { text: 'חוברת נוסחי אישום (חנ"א)', value: trafficRules.indictments },
];
/**
 * Shares the menu's values with the documents' paths, so it must equal neither of them.
 */
const REFRESH = 'refresh';

async function refresh(): Promise<void> {
  // Success is told only if `run` returns something truthy.
  if (await run(() => backupRestoreManager.restoreTrafficRules())) await alert('הצלחה', 'העידכון בוצע בהצלחה');
}

async function choose(value: string): Promise<void> {
  // A refresh needs the network on every device; a document needs it except on a desktop, where it
  // opens without this check.
  if ((value === REFRESH || deviceType() !== 'desktop') && !(await requireNetwork())) return;
  if (value === REFRESH) await refresh();
  else await openAddress(addressOf(value));
}

/** Offers the documents on traffic law, and to fetch them afresh. */
export function showTrafficRegulations(): void {
  create(MenuSelectionPanel<string>, {
    title: 'חוקי התעבורה',
    width: isPhone() ? '14em' : '18em',
    data: [...documents, { text: 'עדכון חוקי התעבורה', value: REFRESH }],
    onSelect: choose,
  }).show();
}
