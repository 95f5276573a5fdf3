/*
 * Offers one choice, the day pillar for 23 to 24 o'clock; its `texts` make `SettingRows` show
 * labelled options and not a switch.
 */
import { Card } from '../../ui/Card';
import { SettingRows } from './SettingRows';

export const BaziSection = () => (
  <Card>
    <SettingRows
      rows={{
        'mingpan.bazi.splitzi': {
          label: '早晚子时',
          texts: { false: '视为当日', true: '视为次日' },
          note: '晚子时（23-24 点）日柱按当日还是次日',
        },
      }}
    />
  </Card>
);
