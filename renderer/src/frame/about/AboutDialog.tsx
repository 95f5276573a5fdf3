/*
 * Shows the application's version, contact details and the check for updates in one modal. The
 * check's state comes from `useUpdateCheck` and is handed to two components: `CheckRow` shows it
 * briefly in the list, and `CheckNote` shows the result with the next step below. A download is
 * not started here but passed up through `onUpdate`, because the update dialog belongs to the
 * frame.
 */
import { copyExactly } from '../../lib/copyText';
import { Modal } from '../../ui/Modal';
import { useFlash } from '../../ui/useFlash';
import { useLoaded } from '../../ui/useLoaded';
import { AboutRow } from './AboutRow';
import { CheckNote, CheckRow } from './CheckRow';
import { CONTACT } from './contact';
import { useUpdateCheck } from './useUpdateCheck';
import './AboutDialog.css';

interface AboutDialogProps {
  onClose: () => void;
  /** Downloads the new version and shows the progress. */
  onUpdate: () => void;
}

/**
 * Read once when the module loads, so `desk` must exist before this module is imported.
 */
const { shell, engine, runtime } = desk.versions;
const RUNTIME = `外壳 ${shell} · 内核 ${engine} · 运行时 ${runtime}`;

/**
 * `Shell` mounts this dialog only while it is open, so the state of the check starts as idle each
 * time.
 */
export function AboutDialog({ onClose, onUpdate }: AboutDialogProps) {
  // While loading, and also if the call fails, the version is an empty string. The badge and
  // `CheckRow` then show an ellipsis in its place.
  const version = useLoaded(() => desk.app.getVersion().catch(() => '')) ?? '';
  const [check, startCheck] = useUpdateCheck();
  const [copied, flashCopied] = useFlash(1500);
  const { group, site, email, codes, terms, filing } = CONTACT;
  // The label does two jobs: it is flashed after a copy, and each button compares it with its own
  // to decide whether to show 「已复制」. Labels must therefore differ, or two buttons would change
  // together.
  const copyButton = (label: string, text: string) => {
    // If copying fails, the button keeps its text. The empty handler prevents an unhandled
    // rejection.
    const copy = () =>
      copyExactly(text).then(
        () => flashCopied(label),
        () => {},
      );
    return (
      <button type="button" className="link" onClick={() => void copy()}>
        {copied === label ? '已复制' : '复制'}
      </button>
    );
  };

  return (
    <Modal title="关于" onClose={onClose} width={600}>
      <header className="about-head">
        <img src="icons/vondrel.svg" alt="" />
        <b>Vondrel</b>
        <span className="badge badge-brand">版本 {version || '…'}</span>
      </header>
      <p className="about-text">
        Vondrel是基于中国传统天文学/历法学（紫微斗数星象体系、八字干支历法）古籍理论，融合现代天文历法算法与人工智能技术而研发的传统文化知识研习辅助工具。仅供传统文化爱好者进行学术研究或自我娱乐，不涉及祭祀、占卜、改运等封建迷信服务。
      </p>
      <div className="about-contact">
        {codes.length > 0 && (
          <div className="about-codes">
            {codes.map(({ file, label, caption }) => (
              <figure key={file}>
                <img src={file} alt={label} title={label} />
                <figcaption className="hint">{caption}</figcaption>
              </figure>
            ))}
          </div>
        )}
        <dl className="about-rows">
          {group && (
            <AboutRow label="QQ 群" value={group}>
              {copyButton('QQ 群', group)}
            </AboutRow>
          )}
          {site && (
            <AboutRow label="官方网站" value={site.replace(/^https?:\/\//, '')}>
              <a className="link" href={site} target="_blank" rel="noreferrer">
                打开
              </a>
              {copyButton('官方网站', site)}
            </AboutRow>
          )}
          {email && (
            <AboutRow label="联系邮箱" value={email}>
              {copyButton('联系邮箱', email)}
            </AboutRow>
          )}
          <AboutRow label="运行环境" value={RUNTIME} />
          <CheckRow check={check} version={version} onCheck={startCheck} />
        </dl>
      </div>
      <div className="about-outcome">
        <CheckNote check={check} onCheck={startCheck} onUpdate={onUpdate} />
      </div>
      {(terms || filing.number) && (
        <footer className="hint about-terms">
          {terms}{' '}
          {filing.number && (
            <a href={filing.url} target="_blank" rel="noreferrer">
              {filing.number}
            </a>
          )}
        </footer>
      )}
    </Modal>
  );
}
