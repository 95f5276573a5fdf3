/*
 * Splits the two tag texts of a profile into parts and shows each group in a card of its own. A
 * group without parts gets no card, so an empty profile renders nothing.
 */
import type { ResearcherProfile } from '@vondrel/bridge';
import { STUDY_FIELD_LABEL } from '../lib/studyFields';
import { Card } from '../ui/Card';
import { partsOf } from './model/texts';
import { FieldTag } from './StatusBadge';

/** The fields and the abilities of a researcher. */
export function ResearcherTags({ studyFields, abilityTags }: ResearcherProfile) {
  // A code without a label is shown as it is. The index serves as key, so a repeated code can't
  // cause duplicate keys.
  const fields = partsOf(studyFields);
  const abilities = partsOf(abilityTags);
  return (
    <>
      {fields.length > 0 && (
        <Card title="研习方向">
          <p className="researcher-tags">
            {fields.map((code, index) => (
              <FieldTag key={index} code={code} text={STUDY_FIELD_LABEL[code] ?? code} />
            ))}
          </p>
        </Card>
      )}
      {abilities.length > 0 && (
        <Card title="能力标签">
          <p className="researcher-tags">
            {abilities.map((ability, index) => (
              <span key={index} className="badge">
                {ability}
              </span>
            ))}
          </p>
        </Card>
      )}
    </>
  );
}
