/*
 * Fetches the service's notices once on mount and shows them behind a bell, which carries the
 * title of the first one. Opening the bell lists them in a popover above the page, where each can
 * be dismissed. A dismissal goes to the service first, and the local list follows only if that
 * succeeds. If the service wants a login, a dialog offers it and leads on to the app's login
 * dialog.
 */
import type { ServerTip } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import type { ReactNode } from 'react';
import { useActions } from '../app';
import { BellIcon, CloseIcon } from '../ui/icons';
import { Modal } from '../ui/Modal';
import { useEscape } from '../ui/useEscape';
import { useOwnClicks } from '../ui/useOwnClicks';
import './notices.css';

/** A popover is in the browser's top layer, where no scrolling parent clips it. */
const showAbove = (mask: HTMLElement | null) => mask?.showPopover();

/** Covers the window; Escape or a press beside the panel closes it. */
function Above({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  useEscape(onClose);
  return (
    <div
      {...useOwnClicks()}
      ref={showAbove}
      popover="manual"
      className="notice-mask"
      onMouseDown={(event) => {
        // Presses inside the panel bubble up to here too, but with another target, so only a press
        // on the mask itself closes it.
        if (event.target === event.currentTarget) onClose();
      }}
    >
      {children}
    </div>
  );
}

/** The bell in the status bar. It opens the notices of the service. */
export function Notices() {
  // Undefined until the request settles; the open panel then shows neither notices nor the text
  // for an empty list.
  const [notices, setNotices] = useState<readonly ServerTip[]>();
  const [isOpen, setOpen] = useState(false);
  const [wantsLogin, setWantsLogin] = useState(false);
  const { setShowLogin } = useActions();
  useEffect(() => {
    // A failed request ends as an empty list, which looks the same as having no notices.
    desk.tips.list().then(setNotices, () => setNotices([]));
  }, []);

  async function dismiss(id: number) {
    // A thrown error becomes null, which matches neither branch below: the notice stays and can be
    // dismissed again.
    const answer = await desk.tips.dismiss(id).catch(() => null);
    // Filters the latest list, so that two dismissals under way at once do not bring back each
    // other's notice.
    if (answer?.ok) setNotices((now) => now?.filter((notice) => notice.id !== id));
    else if (answer?.needLogin) setWantsLogin(true);
  }
  // Closes the notice popover as well, because its mask covers the window from the top layer.
  const login = () => {
    setWantsLogin(false);
    setOpen(false);
    setShowLogin(true);
  };

  const first = notices?.[0];
  const count = notices?.length ?? 0;
  return (
    <div className="notices">
      <button
        type="button"
        className="notice-bell"
        title={count > 0 ? `服务端通知（${count} 条），点击查看` : '服务端通知'}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <span className={first ? 'notice-new' : undefined}>
          <BellIcon />
        </span>
        {first && <span className="notice-first">{first.title || '通知'}</span>}
      </button>
      {isOpen && (
        <Above onClose={() => setOpen(false)}>
          <section className="pop notice-panel" aria-label="服务端通知">
            <h2>服务端通知{count > 0 && <span className="badge">{count}</span>}</h2>
            {notices?.length === 0 && <p className="hint">暂无通知</p>}
            {notices?.map(({ id, title, content }) => (
              <article key={id} className="notice">
                <div className="selectable">
                  <b>{title || '通知'}</b>
                  <p>{content}</p>
                </div>
                <button
                  type="button"
                  className="btn-icon"
                  title="关闭并不再显示"
                  aria-label="关闭并不再显示"
                  onClick={() => void dismiss(id)}
                >
                  <CloseIcon />
                </button>
              </article>
            ))}
          </section>
        </Above>
      )}
      {wantsLogin && (
        <Modal
          title="关闭通知需要登录"
          width={360}
          onClose={() => setWantsLogin(false)}
          footer={
            <>
              <button type="button" className="btn" onClick={() => setWantsLogin(false)}>
                暂不登录
              </button>
              <button type="button" className="btn btn-primary" onClick={login}>
                去登录
              </button>
            </>
          }
        >
          登录后即可关闭通知，且关闭状态会同步到服务端，不再重复推送。
        </Modal>
      )}
    </div>
  );
}
