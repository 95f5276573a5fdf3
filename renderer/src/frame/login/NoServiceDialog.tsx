import { useSettingsLink } from '../../study/ai/useSettingsLink';
import { DialogButtons } from '../../ui/DialogButtons';
import { Modal } from '../../ui/Modal';

interface NoServiceDialogProps {
  /** A model of the user's own could answer the question. It can't do what else needs a login. */
  isForQuestion: boolean;
  onClose: () => void;
}

/** Takes the place of the login, which could only fail. */
export function NoServiceDialog({ isForQuestion, onClose }: NoServiceDialogProps) {
  const openSettings = useSettingsLink();
  const footer =
    isForQuestion && openSettings ? (
      <DialogButtons
        ok="设置 AI 通道"
        onOk={() => {
          onClose();
          openSettings();
        }}
        cancel="关闭"
        onCancel={onClose}
      />
    ) : (
      <button type="button" className="btn" onClick={onClose}>
        关闭
      </button>
    );
  return (
    <Modal title="尚未接入在线服务" width={420} onClose={onClose} footer={footer}>
      <p>这个版本还没有接入在线服务，需要登录的功能暂时用不了。</p>
      {isForQuestion && (
        <p>
          AI 研习可以用你自己的模型，不需要登录：在{openSettings ? '' : '主窗口的'}
          「设置 → AI 通道」里选「自带模型（BYOK）」。
        </p>
      )}
    </Modal>
  );
}
