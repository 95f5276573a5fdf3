import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import type { PanKind } from '../../settings/types';
import { Tabs } from '../../ui/Tabs';

const ITEMS = (Object.keys(PAN_TYPE_TEXT) as PanKind[]).map((key) => ({
  key,
  label: PAN_TYPE_TEXT[key],
}));

interface StyleSwitchProps {
  value: PanKind;
  onChange: (panType: PanKind) => void;
}

export const StyleSwitch = ({ value, onChange }: StyleSwitchProps) => (
  <Tabs label="盘式" items={ITEMS} active={value} onPick={onChange} />
);
