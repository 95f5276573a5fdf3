import { Choice } from '../../ui/Choice';
import type { DialogService } from '../../ui/dialogQueue';

/**
 * Asks what to do if a note has changed since the user began to edit it. If the user closes the
 * question, nothing is saved.
 */
export const askReplace = (
  ask: DialogService['ask'],
  present: string,
): Promise<'replace' | 'add' | undefined> =>
  ask((onAnswer) => (
    <Choice
      title="这条批注已有新的内容"
      onAnswer={onAnswer}
      choices={[
        { label: '两条都留下', value: 'add' },
        { label: '替换', value: 'replace', loses: true },
      ]}
    >
      您开始修改以后，这条批注在别处又改过，现在写着：
      <span className="note-present">{present}</span>
      用您刚写的替换它，还是两条都留下？
    </Choice>
  ));
