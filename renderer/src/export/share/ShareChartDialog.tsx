import { errMsg, type OkResult, type SaveResult, SHARE_WEBSITE_URL } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { asShown } from '../../lib/chinese/display';
import { Modal } from '../../ui/Modal';
import { addShareWatermark } from './addShareWatermark';
import { plateCaptionOf, plateFilePrefix, type ShareTarget } from './caption';
import './share.css';

interface ShareChartDialogProps {
  target: ShareTarget;
  onClose: () => void;
}

/**
 * Takes a picture of the board, shows it, and lets the user save or copy it with a caption and our
 * address.
 */
export function ShareChartDialog({ target, onClose }: ShareChartDialogProps) {
  const [dataUrl, setDataUrl] = useState('');
  const [error, setError] = useState('');
  const [isBusy, setBusy] = useState(false);
  const { kind } = target;
  const caption = plateCaptionOf(target);

  const capture = useEffectEvent(() => target.capture());
  useEffect(() => {
    let isOpen = true;
    // Rendered synchronously, so that no frame shows the dialog without its content.
    const show = (change: () => void) => isOpen && flushSync(change);
    capture().then(
      (picture) => show(() => setDataUrl(picture)),
      (failure: unknown) => show(() => setError(errMsg(failure))),
    );
    return () => {
      isOpen = false;
    };
  }, []);

  const pass = async (on: (picture: string) => Promise<SaveResult | OkResult>) => {
    setBusy(true);
    try {
      const below = asShown(caption);
      const answer = await on(await addShareWatermark(dataUrl, SHARE_WEBSITE_URL, below));
      if ('canceled' in answer && answer.canceled) return;
      if (answer.ok) onClose();
      else setError(answer.error);
    } catch (failure) {
      setError(errMsg(failure));
    } finally {
      setBusy(false);
    }
  };
  const save = () => pass((picture) => desk.capture.saveData(picture, plateFilePrefix(kind)));
  const copy = () => pass((picture) => desk.capture.copyImage(picture, SHARE_WEBSITE_URL));

  const buttons = error ? (
    <button type="button" className="btn" onClick={onClose}>
      关闭
    </button>
  ) : (
    <>
      <button type="button" className="btn" disabled={isBusy} onClick={onClose}>
        取消
      </button>
      <button type="button" className="btn" disabled={isBusy} onClick={() => void copy()}>
        {isBusy ? '处理中…' : '复制到剪切板'}
      </button>
      <button
        type="button"
        className="btn btn-primary"
        disabled={isBusy}
        onClick={() => void save()}
      >
        {isBusy ? '处理中…' : '保存本地'}
      </button>
    </>
  );
  // A second click on 分享 would close the dialog while it is still invisible.
  const leave = () => {
    if (dataUrl || error) onClose();
  };
  return (
    <Modal title="截图分享" width={520} onClose={leave} footer={buttons}>
      {caption && <p className="share-caption">{caption}</p>}
      {error && (
        <p className="share-error selectable" role="alert">
          {error}
        </p>
      )}
      {!error && !dataUrl && <p className="share-taking">正在截取盘面…</p>}
      {!error && dataUrl && <img className="share-preview" src={dataUrl} alt={`${kind}盘面截图`} />}
    </Modal>
  );
}
