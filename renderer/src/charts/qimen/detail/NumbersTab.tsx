/*
 * Renders the rows that palaceNumberRowsOf derives from one palace, each as label, value and note,
 * keyed by the row's own key.
 */
import type { QimenPalace } from '@vondrel/qimen';
import { palaceNumberRowsOf } from '../numbers';

export function NumbersTab({ palace }: { palace: QimenPalace }) {
  return (
    <div className="qm-numbers">
      <h3>本宫数字</h3>
      {palaceNumberRowsOf(palace).map(({ key, label, value, note }) => (
        <p key={key}>
          <span>{label}</span>
          <b>{value}</b>
          <small>{note}</small>
        </p>
      ))}
    </div>
  );
}
