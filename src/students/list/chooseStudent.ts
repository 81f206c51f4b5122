import { controllerEvents } from '../../core/events/controllerEvents';
import type { Router } from '../../ui/router/Router';
import type { Opening } from '../../ui/router/route';
import type { Screen } from '../../ui/Screen';

const { StudentSelected } = controllerEvents;

export type Selection = InstanceType<typeof StudentSelected>;

/** Hears the students chosen in this very list. */
export function onSelected(list: Screen, select: (selection: Selection) => void): void {
  list.listen(StudentSelected, (selection, sender) => {
    if (sender === list) select(selection);
  });
}

/** Lets the user choose one student from a list, which closes then. */
export async function chooseStudent<F extends object>(
  router: Router,
  list: Opening<F>,
  request: F,
): Promise<Selection | undefined> {
  const screen = await router.show({ ...list, several: true }, request);
  if (!screen) return undefined;
  return new Promise((resolve) => {
    onSelected(screen, (selection) => {
      void screen.close();
      resolve(selection);
    });
    screen.on('destroy', () => resolve(undefined));
  });
}
