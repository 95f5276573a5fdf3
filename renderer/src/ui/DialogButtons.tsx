interface DialogButtonsProps {
  /** The label of the main button. */
  ok: string;
  onOk: () => unknown;
  okDisabled?: boolean;
  cancel?: string;
  onCancel: () => void;
  cancelDisabled?: boolean;
}

/** The buttons at the bottom of a dialog: cancel, then the main one. */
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
