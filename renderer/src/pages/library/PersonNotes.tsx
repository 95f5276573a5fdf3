import { useApp } from '../../app';
import { NoteDrawer } from '../../dock/notes/NoteDrawer';
import { useChartShot } from '../../export/picture/useChartShot';
import { useEscape } from '../../ui/useEscape';
import './PersonNotes.css';

interface PersonNotesProps {
  uid: string;
  name: string;
  onClose: () => void;
}

/** A person's notes over the right edge of the list. Documents show a board that is on no page. */
export function PersonNotes({ uid, name, onClose }: PersonNotesProps) {
  // In the system in which the person was last looked at.
  const isBazi = useApp(({ activeTab }) => activeTab?.uid === uid && activeTab.shushu === 'char8');
  const { capturePlates, layer } = useChartShot();
  useEscape(onClose);
  return (
    <div className="person-notes">
      <NoteDrawer
        uid={uid}
        name={name}
        scopeKey={uid}
        closeLabel="关闭批注"
        captureCharts={() => capturePlates([{ uid, name, system: isBazi ? 'bazi' : 'ziwei' }])}
        onClose={onClose}
      />
      {layer}
    </div>
  );
}
