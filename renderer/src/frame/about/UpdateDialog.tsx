/*
 * Shows the progress, success or failure of an update, choosing title, buttons and text by
 * `phase`. It keeps no state: each click and tick is sent through `act` to the reducer, while the
 * downloading and installing are done by `desk.updater`, whose events change the same state. While
 * mounted, it also drives the countdown that unlocks the install button.
 */
import { errMsg } from '@vondrel/bridge';
import { useEffect } from 'react';
import { firstClick } from '../../lib/firstClick';
import { Modal } from '../../ui/Modal';
import type { ActOnUpdate } from './useUpdate';
import {
  INSTALL_WAITING_HINT,
  installButtonText,
  installCountdownSeconds,
  TICK_MS,
  type UpdateState,
} from './updateState';
import './UpdateDialog.css';

const TITLES = { downloading: '正在下载新版本', downloaded: '发现新版本', error: '自动更新失败' };
/**
 * Counted in characters; a longer failure message is cut to this length.
 */
const LONGEST_FAILURE = 80;

interface UpdateDialogProps {
  update: UpdateState;
  act: ActOnUpdate;
}

export function UpdateDialog({ update, act }: UpdateDialogProps) {
  const { phase, link, linkFailure, readyInMs } = update;
  // Only the `downloaded` phase counts down, since `readyInMs` may be left over in another one.
  // 2000 ms gives 2, 1000 gives 1 and 0 unlocks the button.
  const seconds = phase === 'downloaded' ? installCountdownSeconds(readyInMs) : 0;
  const isWaiting = seconds > 0;
  // The effect depends on `isWaiting` and not on the seconds, so one interval lasts for the whole
  // countdown. Eight ticks of 250 ms bring 2000 to 0, and the cleanup then stops it. Closing the
  // dialog pauses the countdown, because the ticks come from here.
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => act({ type: 'tick' }), TICK_MS);
    return () => clearInterval(timer);
  }, [isWaiting, act]);

  // The state is reset before the download is requested, so an error event of the new try comes
  // later and is not wiped out.
  const retry = () => {
    act({ type: 'retry' });
    // A failure is also reported as an event.
    desk.updater.download().catch(() => {});
  };
  // Clears the message of an earlier try first. A rejected call is turned into the same shape as a
  // negative answer, so both end in `link-failed`.
  const followLink = async () => {
    act({ type: 'follow-link' });
    const answer = await desk.updater
      .openDownload()
      .catch((failure: unknown) => ({ ok: false as const, error: errMsg(failure) }));
    if (!answer.ok) act({ type: 'link-failed', failure: answer.error });
  };
  // Only the visibility changes; the phase and its data stay for the next time the dialog opens.
  const hide = () => act({ type: 'hide' });

  return (
    <Modal
      title={TITLES[phase]}
      onClose={hide}
      width={440}
      footer={
        <>
          {isWaiting && <span className="hint update-wait">{INSTALL_WAITING_HINT}</span>}
          <button
            type="button"
            className="btn"
            title={phase === 'error' ? undefined : '稍后（下次退出软件时会自动完成安装）'}
            onClick={hide}
          >
            稍后
          </button>
          {phase === 'downloaded' && (
            <button
              type="button"
              className="btn btn-primary"
              disabled={isWaiting}
              title={isWaiting ? INSTALL_WAITING_HINT : '重启应用完成安装'}
              onClick={() => void desk.updater.install()}
            >
              {installButtonText(seconds)}
            </button>
          )}
          {phase === 'error' && (
            <>
              {link && (
                <button
                  type="button"
                  className="btn btn-primary"
                  onClick={(event) => firstClick(event, followLink)}
                >
                  手动下载
                </button>
              )}
              <button type="button" className="btn" onClick={retry}>
                重试
              </button>
            </>
          )}
        </>
      }
    >
      <div className="update-text">
        <UpdateText {...update} />
        {linkFailure && <p className="dialog-error selectable">{linkFailure}</p>}
      </div>
    </Modal>
  );
}

/**
 * `version` is empty until a new one is found. `name` is then an empty string too, and the
 * sentences read on without it.
 */
function UpdateText({ phase, version, notes, percent, failure, link }: UpdateState) {
  const name = version && <b className="update-version"> v{version}</b>;
  // The percentage is compared with undefined, because 0 is a real value and must be shown as
  // progress.
  if (phase === 'downloading')
    return (
      <>
        <p>新版本正在后台下载{name}，完成后会提示重启安装。</p>
        <p className="hint">{percent === undefined ? '正在获取更新信息…' : `已完成 ${percent}%`}</p>
      </>
    );
  if (phase === 'downloaded')
    return (
      <>
        <p>新版本已下载完成，重启应用后自动安装{name}</p>
        <p className="update-later">
          点「稍后」不点安装也可以：<b>下次退出软件时会自动完成安装</b>。
        </p>
        {notes.length > 0 && <div className="update-notes selectable">{notes.join('\n')}</div>}
      </>
    );
  // Only `error` is left here. An empty failure gets a general text, and the hint mentions the
  // manual download only if there is a link, just as the footer does with its button.
  return (
    <>
      <p className="selectable">
        无法自动更新{name}：{failure.slice(0, LONGEST_FAILURE) || '网络异常，请稍后重试'}
      </p>
      <p className="hint">
        {link
          ? '可点击「手动下载」下载压缩包，解压后直接运行其中的 Vondrel。'
          : '没有可用的下载地址，请稍后点「重试」。'}
      </p>
    </>
  );
}
