/*
 * Draws two groups of checkboxes, for horses and for voids, each stored as one text with commas
 * between the values.
 */
import { QIMEN_SETTING_KEYS as KEYS, qimenList } from '@vondrel/qimen';
import { Card } from '../../ui/Card';
import { FormRow } from '../../ui/FormRow';
import { Checks } from '../controls/Checks';
import { KONG_OPTS, MA_STAR_OPTS } from './options';
import type { QimenPanelProps } from './panel';
import './panels.css';

/** Which horses and which voids a board marks. */
export function QimenMaKongSetting({ settings, onSet }: QimenPanelProps) {
  // The lists given to qimenList are the defaults: 'tian' for horses, 'day' and 'hour' for voids.
  // Checks locks the last tick, so an empty text is never stored from here.
  return (
    <Card title="马星空亡设置" className="qimen-panel">
      <FormRow label="马星">
        <Checks
          options={MA_STAR_OPTS}
          picked={qimenList(settings, KEYS.maStars, ['tian'])}
          onChange={(stars) => onSet(KEYS.maStars, stars.join(','))}
        />
      </FormRow>
      <FormRow label="空亡">
        <Checks
          options={KONG_OPTS}
          picked={qimenList(settings, KEYS.kongWang, ['day', 'hour'])}
          onChange={(pillars) => onSet(KEYS.kongWang, pillars.join(','))}
        />
      </FormRow>
    </Card>
  );
}
