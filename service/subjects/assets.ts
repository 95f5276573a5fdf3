import { service } from '@vondrel/bridge';
import { CATALOGUE, skillFilesOf } from '../content';
import { Refusal, answer } from '../subject';
import type { Subject } from '../subject';

/** Who owns what of the catalogue, and what the skills consist of. */
export const assets: Subject = {
  tables: `
    create table if not exists owned_asset (
      accountId integer not null,
      assetId text not null,
      primary key (accountId, assetId)
    );`,

  welcome: ({ db }, accountId) => {
    const give = db.prepare('insert or ignore into owned_asset values (?, ?)');
    for (const { assetId, isGift } of CATALOGUE) if (isGift) give.run(accountId, assetId);
  },

  answers: [
    answer(service.ai.ownedAssets, ({ db, user }) => {
      const owned = db
        .prepare<[number], string>('select assetId from owned_asset where accountId = ?')
        .pluck()
        .all(user.id);
      return CATALOGUE.filter(({ assetId }) => owned.includes(assetId)).map(
        ({ assetId, assetType, name }) => ({ assetId, assetType, name }),
      );
    }),
    answer(service.ai.skillBundle, ({ input: { skillId } }) => {
      const skill = CATALOGUE.find(({ assetId }) => assetId === skillId);
      const files = skillFilesOf(skillId);
      if (!skill || !files) throw new Refusal('没有这个技能');
      const totalBytes = files.reduce((sum, { content }) => sum + Buffer.byteLength(content), 0);
      return { version: skill.version, files, fileCount: files.length, totalBytes };
    }),
  ],
};
