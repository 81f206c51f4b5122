import type { ComponentClass } from '../platform/ui/Component';
import { Screen } from './Screen';

class EmptyHome extends Screen {
  static override readonly tag: string = 'empty-home';
  protected override build(): void {
    this.title = 'יומן';
  }
}

/** The first screen, which always stays beneath the others. */
export const loadHome = async (): Promise<ComponentClass<Screen>> => EmptyHome;
