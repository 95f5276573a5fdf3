interface DialogButtonsProps {
  /** What the dialog does. */
  ok: string;
  onOk: () => unknown;
  okDisabled?: boolean;
  cancel?: string;
  onCancel: () => void;
  cancelDisabled?: boolean;
}

/** At the foot of a dialog: one way out, and one on. */
export function DialogButtons(props: DialogButtonsProps) {
  const { ok, onOk, okDisabled, cancel = '取消', onCancel, cancelDisabled } = props;
  return (
    <>
      <button type="button" className="btn" disabled={cancelDisabled} onClick={onCancel}>
        {cancel}
      </button>
      <button
        type="button"
        className="btn btn-primary"
        disabled={okDisabled}
        onClick={() => void onOk()}
      >
        {ok}
      </button>
    </>
  );
}
