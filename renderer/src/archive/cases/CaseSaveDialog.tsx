import { errMsg, type Maybe } from '@vondrel/bridge';
import { useState } from 'react';
import { useDialogDraft } from '../../lib/useDialogDraft';
import { DialogButtons } from '../../ui/DialogButtons';
import { FormRow } from '../../ui/FormRow';
import { Modal } from '../../ui/Modal';
import { TextArea } from '../../ui/TextArea';
import { useLoaded } from '../../ui/useLoaded';
import { CaseCategoryField } from './CaseCategoryField';
import { useFallbackName } from './categoryDictionary';
import type { CaseDraft } from './caseInput';
import { useCategoryChoice } from './useCategoryChoice';
import './CaseSaveDialog.css';

export interface CaseSaveDialogProps {
  /** The board's tab. What is typed is kept for it until the dialog is closed. */
  tabId: string;
  title: string;
  /** The label of the field for the name. */
  nameLabel: string;
  nameMaxLength: number;
  /** The name that is used if the user enters none. */
  defaultName: (question: string) => string;
  /** If `question` is missing, the fields for question and description are hidden. */
  initial: { category: string; question?: string };
  /** Reads the case that is updated; absent for a new one. */
  loadStored?: (() => Promise<Maybe<Partial<CaseDraft>>>) | undefined;
  /** Data that is saved too, but cannot be changed here. */
  facts: { label: string; text: string };
  /** The reason why the case cannot be saved. */
  blocked?: string | undefined;
  /** Resolves to false if the user cancels. */
  onSubmit: (draft: Required<CaseDraft>) => Promise<boolean>;
  onClose: () => void;
}

/** Saves a board as a case. If the case exists, the form shows its stored texts. */
export function CaseSaveDialog(props: CaseSaveDialogProps) {
  const { loadStored } = props;
  const stored = useLoaded<Stored>(async () => {
    try {
      return (await loadStored?.()) ?? {};
    } catch {
      return { isUnread: true };
    }
  });
  return stored && <CaseSaveForm {...props} stored={stored} />;
}

type Stored = Partial<CaseDraft> & { isUnread?: true };
type Typed = Partial<Pick<CaseDraft, 'title' | 'question' | 'description'>>;

/**
 * The case may have been changed in another window since `stored` was read. Each field that the user
 * has not changed here gets its present text.
 */
function withPresent(
  draft: Required<CaseDraft>,
  stored: Stored,
  present: Partial<CaseDraft>,
): Required<CaseDraft> {
  const next = { ...draft };
  for (const field of ['title', 'category', 'question', 'description'] as const)
    if (draft[field] === stored[field]) next[field] = present[field] ?? draft[field];
  return next;
}

function CaseSaveForm(props: CaseSaveDialogProps & { stored: Stored }) {
  const { title, nameLabel, nameMaxLength, defaultName, initial, stored, facts, blocked } = props;
  const isUpdate = props.loadStored !== undefined;
  const [typed, setTyped] = useDialogDraft<Typed>(`case ${props.tabId}`, () => ({}));
  const change = (part: Typed) => setTyped({ ...typed, ...part });
  /** Undefined until the user types a name; until then the name follows the question. */
  const typedName = typed.title ?? (stored.title || undefined);
  const category = useCategoryChoice(
    stored.category ?? (isUpdate ? initial.category : initial.category || undefined),
  );
  const question = typed.question ?? stored.question ?? initial.question ?? '';
  const description = typed.description ?? stored.description ?? '';
  const [isSaving, setSaving] = useState(false);
  const [error, setError] = useState('');

  const name = defaultName(question);
  const save = async () => {
    if (isSaving || blocked) return;
    setSaving(true);
    setError('');
    try {
      const filedUnder = await category.settle();
      if (filedUnder === undefined) return setSaving(false);
      const title = (typedName ?? name).trim() || name;
      const draft = { title, category: filedUnder, question, description };
      const present = await props.loadStored?.().catch(() => undefined);
      const isSaved = await props.onSubmit(withPresent(draft, stored, present ?? {}));
      if (isSaved) props.onClose();
      else setSaving(false);
    } catch (failure) {
      const what = isUpdate ? '更新失败' : '保存失败';
      setError(`${what}：${errMsg(failure)}\u3000（本次没有保存，可修正后重试）`);
      setSaving(false);
    }
  };

  const footer = (
    <DialogButtons
      ok={isSaving ? '保存中…' : isUpdate ? '更新案例' : '保存案例'}
      onOk={save}
      okDisabled={isSaving || blocked !== undefined}
      onCancel={props.onClose}
      cancelDisabled={isSaving}
    />
  );
  return (
    <Modal title={title} width={560} isBusy={isSaving} onClose={props.onClose} footer={footer}>
      <div className="case-form">
        {blocked && (
          <p className="case-alert" role="alert">
            {blocked}
          </p>
        )}
        <FormRow label={nameLabel} note={`留空则用「${name}」`}>
          <input
            className="field"
            aria-label={nameLabel}
            placeholder={name}
            maxLength={nameMaxLength}
            value={typedName ?? name}
            onChange={(event) => change({ title: event.target.value })}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
              event.preventDefault();
              void save();
            }}
          />
        </FormRow>
        <CaseCategoryField
          choice={category}
          hint={`默认「${useFallbackName()}」，六爻与奇门共用一套`}
          showCounts
          disabled={isSaving}
        />
        {initial.question !== undefined && (
          <>
            <FormRow label="所问之事">
              <input
                className="field"
                aria-label="所问之事"
                placeholder="如：这笔生意能不能成（可空；页签标题只取前 4 字）"
                value={question}
                onChange={(event) => change({ question: event.target.value })}
              />
            </FormRow>
            <FormRow label="说明">
              <TextArea
                className="field"
                aria-label="说明"
                rows={3}
                placeholder="为什么这么断、应期线索、复盘结论……（可空）"
                value={description}
                onChange={(event) => change({ description: event.target.value })}
              />
            </FormRow>
          </>
        )}
        <FormRow label={facts.label}>
          <p className="case-facts selectable">{facts.text}</p>
        </FormRow>
        {isUpdate && (
          <p className="hint">这条页签已经存过案例：保存 = 更新原案例（不会新建重复案例）。</p>
        )}
        {stored.isUnread && (
          <p className="hint" role="status">
            读取原案例内容失败（保存时会以当前显示的内容覆盖）
          </p>
        )}
        {error && (
          <p className="case-alert selectable" role="alert">
            {error}
          </p>
        )}
      </div>
    </Modal>
  );
}
