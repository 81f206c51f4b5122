import type { SelectOption } from '../core/selectOptions';
import type { LoadConfig } from '../data/loadConfig';
import { InstantText } from '../model/InstantText';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** The user's own sentences, at hand where a message is written. */
export class InstantTextsManager extends forwarding(
  Manager,
  'deletingInstantText',
  'getMaxInstantTextsOrderIndex',
  'loadInstantTextByIdAndConfig',
  'loadInstantTextsByConfig',
  'saveInstantText',
  'saveInstantTextList',
) {
  /** In the order that the configuration asks for. */
  async loadInstantTextsForPicker(config: LoadConfig<typeof InstantText>): Promise<SelectOption<InstantText>[]> {
    const texts = await this.db.loadRecordsByConfig(InstantText, config);
    return texts.records.map((record) => ({ text: record.text, value: record }));
  }
}

export const instantTextsManager = new InstantTextsManager();
