import { errMsg, type OkResult, type SaveResult, SHARE_WEBSITE_URL } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { Modal } from '../../ui/Modal';
import { WithNames } from '../../ui/WithNames';
import { plateFilePrefix, type ShareTarget } from './caption';
import { captioned } from './captioned';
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
  const [caption] = useState(target.caption);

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
    // Enter may be pressed again while the picture is being taken.
    if (!dataUrl) return;
    setBusy(true);
    setError('');
    try {
      const answer = await on(await captioned(dataUrl, caption, SHARE_WEBSITE_URL));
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

  // After a failure to save it, the picture is still there for another try.
  const isFailed = error && !dataUrl;
  const buttons = isFailed ? (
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
      {caption.lines.map((line) => (
        <p key={line} className="share-caption">
          <WithNames text={line} names={caption.names ?? []} />
        </p>
      ))}
      {error && (
        <p className="share-error selectable" role="alert">
          {error}
        </p>
      )}
      {!error && !dataUrl && <p className="share-taking">正在截取盘面…</p>}
      {dataUrl && <img className="share-preview" src={dataUrl} alt={`${kind}盘面截图`} />}
    </Modal>
  );
}
