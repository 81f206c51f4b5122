/*
 * Shows the instant texts sorted by their order index and offers adding, editing, deleting and
 * moving them. Adding and editing only hand a request event to the inherited edit, and the routes
 * answer it with the editor screen. Deleting and storing the order go to the manager directly.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { instantTextsManager } from '../../managers/InstantTextsManager';
import type { InstantText } from '../../model/InstantText';
import type { RecordStore } from '../../platform/RecordStore';
import { OrderedListScreen } from '../../ui/OrderedListScreen';

const { InstantTextCreationRequested, InstantTextEditionRequested, InstantTextListEdited } = controllerEvents;

/** The user's own sentences, in his order. */
export class QuickTextsList extends OrderedListScreen<InstantText> {
  static override readonly tag: string = 'quick-texts-list';

  protected override readonly columns = [{ title: 'תוכן', width: '100%', field: 'text' }] as const;

  protected override build(): void {
    this.title = 'מסרונים כללי';
    this.addButtonVisible = true;
    super.build();
  }

  protected override load() {
    return instantTextsManager.loadInstantTextsByConfig({ fields: { order: { orderIndex: 'asc' } } });
  }

  protected override isActive(text: InstantText): boolean {
    // The flag is a number, so a strict 1 is required: 0, null and even true count as inactive.
    return text.isActive === 1;
  }

  protected override actions(text: InstantText) {
    return [
      ...this.moves(text),
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(text) },
      {
        text: 'ערוך',
        icon: 'Pencil',
        // Carries only the id, so the editor loads the text afresh instead of sharing this row's
        // record.
        tap: () => this.edit(new InstantTextEditionRequested({ instantTextId: text.id })),
      },
    ];
  }

  protected override deletion() {
    return {
      question: 'האם ברצונך למחוק את המסרון?',
      delete: (id: number) => instantTextsManager.deletingInstantText(id),
    };
  }

  protected override addItem() {
    return this.edit(new InstantTextCreationRequested());
  }

  protected override saveOrder(texts: RecordStore<InstantText>) {
    return instantTextsManager.saveInstantTextList(texts);
  }

  protected override completion() {
    return new InstantTextListEdited();
  }
}
