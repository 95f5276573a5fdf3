/*
 * Loads the groups and, when editing, the stored person, then hands both to the form. Until then
 * nothing is rendered, and if the person cannot be read a small dialog shows the reason instead of
 * the form.
 */
import { errMsg, type PersonGroupRow, type PersonRow } from '@vondrel/bridge';
import { Modal } from '../../ui/Modal';
import { reportError } from '../../lib/reportError';
import { useLoaded } from '../../ui/useLoaded';
import { type AddPanDialogProps, PersonDialog } from './PersonDialog';

interface Loaded {
  groups: PersonGroupRow[];
  stored?: PersonRow;
  error?: string;
}

/**
 * The dialog appears only after its data is loaded, so that nothing changes while the user types.
 */
export function AddPanDialog(props: AddPanDialogProps) {
  const { editUid, onClose } = props;
  const loaded = useLoaded(() => load(editUid));
  if (!loaded) return null;
  if (!loaded.error) return <PersonDialog {...props} {...loaded} />;
  const close = (
    <button type="button" className="btn" onClick={onClose}>
      取消
    </button>
  );
  return (
    <Modal title="编辑档案" onClose={onClose} footer={close}>
      {loaded.error}
    </Modal>
  );
}

async function load(editUid: string | undefined): Promise<Loaded> {
  // Starts before the person is read, so both requests run side by side. A failure is reported and
  // leaves an empty list, because a person can be edited without groups.
  const groups = desk.db.listGroups().catch((error: unknown) => {
    reportError('分组读取失败', error);
    return [];
  });
  if (!editUid) return { groups: await groups };
  try {
    const stored = await desk.db.getPerson(editUid);
    if (!stored) return { groups: [], error: '这份档案已不存在，无法编辑。' };
    return { groups: await groups, stored };
  } catch (error) {
    return { groups: [], error: `读取档案失败：${errMsg(error)}` };
  }
}
