/*
 * Offers two rows whose buttons open the managers for groups and for categories. A single state
 * says which dialog is open, and closing either one resets it.
 */
import { useState } from 'react';
import { CaseCategoryManager } from '../../../archive/cases/CaseCategoryManager';
import { useFallbackName } from '../../../archive/cases/categoryDictionary';
import { FormRow } from '../../../ui/FormRow';
import { PersonGroupManager } from '../groups/PersonGroupManager';

/** Opens the dialogs for the groups of persons and the categories of cases. */
export function ManagerRows() {
  // One value instead of two flags, so both dialogs can't be open together. A dialog is mounted
  // just while its value is set, and thus starts with fresh component state each time it is
  // opened.
  const [open, setOpen] = useState<'groups' | 'categories'>();
  const close = () => setOpen(undefined);
  return (
    <>
      <FormRow
        label="命理档案分组管理"
        note="紫微与八字档案共用一套分组；删除分组会连同组内档案与批注一起删除"
      >
        <button type="button" className="btn" onClick={() => setOpen('groups')}>
          管理分组 ›
        </button>
      </FormRow>
      <FormRow
        label="测卦案例分类管理"
        note={`六爻与奇门共用一套分类；「${useFallbackName()}」为兜底类，不可删除`}
      >
        <button type="button" className="btn" onClick={() => setOpen('categories')}>
          管理分类 ›
        </button>
      </FormRow>
      {open === 'groups' && <PersonGroupManager onClose={close} />}
      {open === 'categories' && <CaseCategoryManager onClose={close} />}
    </>
  );
}
