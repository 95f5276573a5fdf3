import type { PanType } from '@vondrel/bridge';
import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import { Tabs } from '../../ui/Tabs';

const ITEMS = (Object.keys(PAN_TYPE_TEXT) as PanType[]).map((key) => ({
  key,
  label: PAN_TYPE_TEXT[key],
}));

interface StyleSwitchProps {
  value: PanType;
  onChange: (panType: PanType) => void;
}

export const StyleSwitch = ({ value, onChange }: StyleSwitchProps) => (
  <Tabs label="盘式" items={ITEMS} active={value} onPick={onChange} />
);
