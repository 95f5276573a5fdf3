/*
 * Shows a share button and, once it is clicked, the dialog for the given board, whose code is
 * imported dynamically.
 */
import { useState } from 'react';
import { ShareIcon } from '../../ui/icons';
import { loadLater } from '../../ui/loadLater';
import type { ShareTarget } from './caption';

const ShareChartDialog = loadLater(
  async () => (await import('./ShareChartDialog')).ShareChartDialog,
);

export function PlateShareEntry({ target }: { target: ShareTarget }) {
  // The dialog is mounted only while this is true, so each opening starts afresh and takes a new
  // picture.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" className="btn btn-bare" onClick={() => setOpen(true)}>
        <ShareIcon />
        分享
      </button>
      {isOpen && <ShareChartDialog target={target} onClose={() => setOpen(false)} />}
    </>
  );
}
