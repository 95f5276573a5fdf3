import { errMsg, type PersonGroupRow, type PersonRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions, useReadApp } from '../../app';
import { birthOfRow } from '../../birth/personInput';
import { useDialogDraft } from '../../lib/useDialogDraft';
import { Modal } from '../../ui/Modal';
import { changePerson } from '../birthRecord';
import type { ChartOpenChoice } from '../open/openChoice';
import { useOpenCharts } from '../open/useOpenCharts';
import { readSessionMemory, writeSessionMemory } from '../formMemory';
import { type BuiltPerson, buildRecord, type RefusedEntry } from './buildRecord';
import { initialPanKind } from './panKind';
import { emptyForm, formOfRow, NO_PLACE, type PersonForm } from './personForm';
import { PersonFields } from './PersonFields';
import './PersonDialog.css';

const ADDPAN_MEMORY_KEY = 'addpan.form';

export interface AddPanDialogProps {
  onClose: () => void;
  /** The uid of the person to edit. Without it, the dialog adds a new one. */
  editUid?: string;
  /** For callers that only need the new person. The person is saved, and no chart opens. */
  onSaved?: (uid: string, groupId: number | null) => void;
  defaultPanType?: ChartOpenChoice;
}

interface PersonDialogProps extends AddPanDialogProps {
  groups: readonly PersonGroupRow[];
  /** The person that is edited. */
  stored?: PersonRow;
}

export function PersonDialog(props: PersonDialogProps) {
  const { onClose, onSaved, stored, groups, defaultPanType = 'both' } = props;
  const readApp = useReadApp();
  const { refreshTabPerson, personSaved, setPage } = useActions();
  const openCharts = useOpenCharts();
  const [start] = useState(() => (stored ? formOfRow(stored) : newForm(groups)));
  const [typed, setTyped] = useDialogDraft<Partial<PersonForm>>(
    `person ${stored?.uid ?? ''}`,
    () => ({}),
  );
  // Not kept over a reload: in another archive the number may be another group.
  const [groupId, setGroupId] = useState(start.groupId);
  const form: PersonForm = { ...start, ...typed, groupId };
  const [panKind, setPanKind] = useState(() => initialPanKind(readApp().settings, defaultPanType));
  const [error, setError] = useState('');
  const [complaint, setComplaint] = useState('');
  const [refused, setRefused] = useState<RefusedEntry | null>(null);
  /**
   * While the person is being saved, the form cannot be changed, saved again or opened as a chart.
   */
  const [isSaving, setSaving] = useState(false);
  const isNew = !stored && !onSaved;

  const change = ({ groupId: chosen = groupId, ...part }: Partial<PersonForm>) => {
    if (isSaving) return;
    setGroupId(chosen);
    setTyped({ ...typed, ...part });
    setRefused(null);
    if (!stored) writeSessionMemory(ADDPAN_MEMORY_KEY, { ...form, ...part, groupId: chosen });
  };

  /**
   * Remembers the form without its place, but with the use of true solar time. The next person was
   * probably born elsewhere, and a wrong place would change the hour.
   */
  const close = () => {
    if (!stored) writeSessionMemory(ADDPAN_MEMORY_KEY, { ...form, ...NO_PLACE });
    onClose();
  };

  /** Calls `run` if the form is complete. Otherwise shows what is missing. */
  const withPerson = (run: (built: BuiltPerson) => void) => {
    if (isSaving) return;
    const built = buildRecord(form, stored);
    if (built.ok) return run(built);
    setError('');
    setComplaint(built.error);
    setRefused(built);
  };
  /** A complaint stays until the user has done what it asks for. */
  const isComplaintTrue = () => {
    const built = buildRecord(form, stored);
    return !built.ok && built.error === complaint;
  };
  const doPaipan = ({ person }: BuiltPerson, uid?: string) => {
    openCharts({ name: person.name, uid, person }, panKind);
    setPage('chart');
    close();
  };
  const store = async (built: BuiltPerson) => {
    const { person } = built;
    if (!stored) {
      const added = await desk.db.addPerson(built.record);
      personSaved({ uid: added.uid, name: person.name, person, opened: person });
      return added;
    }
    const row = await changePerson(stored, built, readApp().settings);
    const birth = birthOfRow(row);
    if (birth) refreshTabPerson(row.uid, birth, row.name);
  };
  const doSave = (isOpening: boolean) =>
    withPerson((built) => {
      setSaving(true);
      store(built).then(
        (added) => {
          if (added) onSaved?.(added.uid, form.groupId);
          if (added && isOpening) doPaipan(built, added.uid);
          else close();
        },
        (failure: unknown) => {
          setSaving(false);
          const what = stored ? '更新失败' : '保存失败';
          setError(`${what}：${errMsg(failure)}　（本次未写入数据库，可修正后重试）`);
        },
      );
    });
  const mainAction = stored ? '保存修改' : isNew ? '排盘并保存' : '保存并选中';

  const footer = (
    <>
      <p className="person-error selectable" role="alert">
        {error || (complaint && isComplaintTrue() && complaint)}
      </p>
      <button type="button" className="btn" disabled={isSaving} onClick={onClose}>
        取消
      </button>
      {isNew && (
        <>
          <button type="button" className="btn" onClick={() => doSave(false)}>
            仅保存
          </button>
          <button
            type="button"
            className="btn"
            onClick={() => withPerson((built) => doPaipan(built))}
          >
            仅排盘
          </button>
        </>
      )}
      <button type="button" className="btn btn-primary" onClick={() => doSave(isNew)}>
        {isSaving ? '保存中…' : mainAction}
      </button>
    </>
  );
  return (
    <Modal
      title={stored ? '编辑档案' : '添加档案'}
      width={800}
      isBusy={isSaving}
      keepsEntries={!stored}
      onClose={onClose}
      footer={footer}
    >
      <PersonFields
        form={form}
        onChange={change}
        onNameEnter={stored && (() => doSave(false))}
        groups={groups}
        stored={stored}
        refused={refused}
        panKind={isNew ? panKind : undefined}
        onPanKind={setPanKind}
      />
    </Modal>
  );
}

/** The form as the user left it the last time. */
function newForm(groups: readonly PersonGroupRow[]): PersonForm {
  const form = (readSessionMemory(ADDPAN_MEMORY_KEY) as PersonForm | undefined) ?? emptyForm();
  const group = groups.find(({ id }) => id === form.groupId) ?? groups[0];
  return { ...form, groupId: group?.id ?? null };
}
