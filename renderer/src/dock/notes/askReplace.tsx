import { Choice } from '../../ui/Choice';
import type { DialogService } from '../../ui/dialogQueue';

/** For a note that says something else than when its change was begun; no answer saves nothing. */
export const askReplace = (ask: DialogService['ask']): Promise<'replace' | 'add' | undefined> =>
  ask((onAnswer) => (
    <Choice
      title="这条批注已有新的内容"
      onAnswer={onAnswer}
      choices={[
        { label: '另存为新批注', value: 'add' },
        { label: '替换', value: 'replace', loses: true },
      ]}
    >
      您开始修改以后，这条批注又改过一次，列表里是它现在的内容。用您写的替换它，还是两条都留下？
    </Choice>
  ));
