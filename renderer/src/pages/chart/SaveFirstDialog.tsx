import { useEffect, useEffectEvent, useState } from 'react';
import { type ChartTab, useActions } from '../../app';
import { DialogButtons } from '../../ui/DialogButtons';
import { useDialog } from '../../ui/DialogProvider';
import { Modal } from '../../ui/Modal';

interface SaveFirstDialogProps {
  tab: ChartTab;
  onSaved: () => void;
  onClose: () => void;
}

/** Notes belong to a saved person: asks whether this one is to be saved. */
export function SaveFirstDialog({ tab, onSaved, onClose }: SaveFirstDialogProps) {
  const { saveTempTab } = useActions();
  const { alert } = useDialog();
  const [isBusy, setBusy] = useState(false);
  const save = async () => {
    setBusy(true);
    await saveTempTab(tab.id, (reason) => void alert(`保存失败：${reason}`));
    setBusy(false);
  };
  const isSaved = tab.uid !== undefined;
  const goOn = useEffectEvent(() => {
    onClose();
    onSaved();
  });
  // Also continues if the user had clicked 存 on the tab before, and that is done now.
  useEffect(() => {
    if (isSaved) goOn();
  }, [isSaved]);
  const leave = () => {
    if (!isBusy) onClose();
  };
  return (
    <Modal
      title="该命盘尚未保存"
      width={440}
      onClose={leave}
      footer={
        <DialogButtons
          ok={isBusy ? '保存中…' : '立即保存并继续'}
          onOk={save}
          okDisabled={isBusy}
          cancel="暂不保存"
          onCancel={onClose}
          cancelDisabled={isBusy}
        />
      }
    >
      <p>{`批注需要关联已保存的档案。是否先将「${tab.name}」保存到档案库，再继续填写批注？`}</p>
    </Modal>
  );
}
