import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import type { PanKind } from '../../settings/types';
import { Tabs } from '../../ui/Tabs';

const STYLES = Object.entries(PAN_TYPE_TEXT).map(([key, label]) => ({
  key: key as PanKind,
  label,
}));

/** The switch between the plate styles. */
export function PanTypeSeg({
  value,
  onChange,
}: {
  value: PanKind;
  onChange: (style: PanKind) => void;
}) {
  return <Tabs label="盘式" items={STYLES} active={value} onPick={onChange} />;
}
