import { useApp } from '../../app';
import { NoteDrawer } from '../../dock/notes/NoteDrawer';
import { useChartShot } from '../../export/picture/useChartShot';
import { useEscape } from '../../ui/useEscape';
import './PersonNotes.css';

interface PersonNotesProps {
  uid: string;
  name: string;
  /** True once the person is deleted. The text that is being typed stays, but can't be saved. */
  isGone: boolean;
  onClose: () => void;
}

/**
 * A person's notes over the right edge of the list. No board is open here, so an exported document
 * gets a picture of one that is drawn for a moment.
 */
export function PersonNotes({ uid, name, isGone, onClose }: PersonNotesProps) {
  // The document shows the kind of chart that the user last opened for this person.
  const isBazi = useApp(({ activeTab }) => activeTab?.uid === uid && activeTab.shushu === 'char8');
  const { capturePlates, layer } = useChartShot();
  useEscape(onClose);
  return (
    <div className="person-notes">
      <NoteDrawer
        uid={isGone ? undefined : uid}
        unsavedHint="这份档案已不存在"
        unsavedTitle="批注无法保存"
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
