/*
 * Collects a reason, an optional detail and a checkbox about minors, and sends them as one report
 * about a target. The entries stay in component state, except the detail, which goes through a
 * dialog draft. Submitting checks the reason first, then sends through useSending, which supplies
 * the account the report is made under. Success closes the dialog and then shows a notice, while a
 * failure leaves the form open with its message in the footer.
 */
import { errMsg, type ReportRequest } from '@vondrel/bridge';
import { useState } from 'react';
import { useReadApp } from '../../app';
import { useDialogDraft } from '../../lib/useDialogDraft';
import { Chip } from '../../ui/Chip';
import { DialogButtons } from '../../ui/DialogButtons';
import { useDialog } from '../../ui/DialogProvider';
import { Entries } from '../../ui/Entries';
import { Modal } from '../../ui/Modal';
import { TextArea } from '../../ui/TextArea';
import {
  REPORT_DETAIL_MAX,
  REPORT_OK_TEXT,
  REPORT_REASONS,
  REPORT_TIP_TEXT,
} from '../model/options';
import { useSending } from '../useSending';
import './dialogs.css';

interface ReportModalProps extends Pick<ReportRequest, 'targetType' | 'targetId'> {
  title?: string;
  onClose: () => void;
  /**
   * Runs before onClose, so the parent hears of the report while the dialog is still mounted.
   */
  onSuccess?: () => void;
}

/** The key starts an empty form for each target. */
export const ReportModal = (props: ReportModalProps) =>
  props.targetId && <ReportForm key={props.targetId} {...props} />;

function ReportForm(props: ReportModalProps) {
  const { targetType, targetId, title = '举报', onClose, onSuccess } = props;
  const { alert } = useDialog();
  const send = useSending();
  const [reason, setReason] = useState('');
  const readApp = useReadApp();
  /** The user who opened the form, even if the login expires meanwhile. */
  const [uid] = useState(() => readApp().user?.uid);
  // The draft's name holds the user, the target type and the target, so text typed about one
  // target isn't filed under another or under another account.
  const [{ detail }, setTyped] = useDialogDraft(`report ${uid} ${targetType} ${targetId}`, () => ({
    detail: '',
  }));
  const [involveMinor, setInvolveMinor] = useState(false);
  const [submitting, setSubmitting] = useState(false);
  const [error, setError] = useState('');

  async function submit() {
    // This check comes before submitting is set, so the button stays usable and a reason can still
    // be picked.
    if (!reason) return setError('请选择举报原因');
    setError('');
    setSubmitting(true);
    // Blank text becomes an empty string, and spreading that adds nothing, so reasonDetail is left
    // out of the request instead of being sent empty.
    const reasonDetail = detail.trim();
    try {
      const isSent = await send('提交举报', ({ uid: sender }) =>
        desk.as(sender).community.report({
          targetType,
          targetId,
          reasonType: reason,
          ...(reasonDetail && { reasonDetail }),
          involveMinor,
        }),
      );
      // A falsy result without an exception means there is no report to announce: the form becomes
      // usable again, with its entries kept and no error shown.
      if (!isSent) return setSubmitting(false);
      onSuccess?.();
      onClose();
      // This alert comes from useDialog and isn't awaited, so submit ends without waiting for the
      // user to dismiss the notice.
      void alert(REPORT_OK_TEXT, '举报已提交');
    } catch (failure) {
      setError(errMsg(failure));
      // Only the paths that keep the form open reset this. After a success it stays true, so the
      // button can't send a second report before the dialog is gone.
      setSubmitting(false);
    }
  }

  return (
    <Modal
      title={title}
      width={460}
      isBusy={submitting}
      onClose={onClose}
      footer={
        <>
          <p className="dialog-alert" role="alert">
            {error}
          </p>
          <DialogButtons
            ok={submitting ? '提交中…' : '提交举报'}
            onOk={submit}
            okDisabled={submitting}
            onCancel={onClose}
            cancelDisabled={submitting}
          />
        </>
      }
    >
      <Entries isSending={submitting}>
        <div className="report">
          <p className="hint">{REPORT_TIP_TEXT}</p>
          <div className="review-tags">
            {REPORT_REASONS.map(({ value, label }) => (
              <Chip
                key={value}
                label={label}
                isActive={value === reason}
                onPick={() => {
                  setReason(value);
                  setError('');
                }}
              />
            ))}
          </div>
          <TextArea
            className="field"
            rows={3}
            maxLength={REPORT_DETAIL_MAX}
            aria-label="补充说明"
            placeholder={`补充说明（选填，最多 ${REPORT_DETAIL_MAX} 字）`}
            value={detail}
            onChange={(event) => setTyped({ detail: event.target.value })}
          />
          <label className="report-minor">
            <input
              type="checkbox"
              checked={involveMinor}
              onChange={(event) => setInvolveMinor(event.target.checked)}
            />
            涉及未成年人（将优先处理）
          </label>
        </div>
      </Entries>
    </Modal>
  );
}
