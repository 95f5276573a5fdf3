/*
 * Lets the user pick one of the plate styles; the caller holds the choice.
 */
import type { PanType } from '@vondrel/bridge';
import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import { Tabs } from '../../ui/Tabs';

/**
 * Object.entries gives plain string keys, hence the cast.
 */
const STYLES = Object.entries(PAN_TYPE_TEXT).map(([key, label]) => ({
  key: key as PanType,
  label,
}));

/** The switch between the plate styles. */
export function PanTypeSeg({
  value,
  onChange,
}: {
  value: PanType;
  onChange: (style: PanType) => void;
}) {
  return <Tabs label="盘式" items={STYLES} active={value} onPick={onChange} />;
}
