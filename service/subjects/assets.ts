/*
 * Serves the products of the catalogue, what an account owns of them, and the files of a skill.
 * Ownership is stored as a pair of account and asset ids; names and types come from the catalogue
 * each time. `welcome` gives a new account the gifts, and `ownedBy` combines the stored ids with
 * the products for both routes that list them.
 */
import { operations, service } from '@vondrel/bridge';
import type { AssetType } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { CATALOGUE_TABLES, productPage, productsOf, tocOf } from '../catalogue';
import { CATALOGUE, skillFilesOf } from '../content';
import { Refusal, answer, answerAll } from '../subject';
import type { Subject } from '../subject';

/** The products of the catalogue, who owns them, and the files of the skills. */
export const assets: Subject = {
  tables: `${CATALOGUE_TABLES}
    create table if not exists owned_asset (
      accountId integer not null,
      assetId text not null,
      primary key (accountId, assetId)
    );`,

  welcome: ({ db }, accountId) => {
    // The primary key makes a repeated gift a no-op instead of an error.
    const give = db.prepare('insert or ignore into owned_asset values (?, ?)');
    for (const { assetId, isGift } of CATALOGUE) if (isGift) give.run(accountId, assetId);
  },

  answers: [
    answerAll(operations.pay.assetProducts, ({ db, input: { type } }) => productsOf(db, type)),
    answerAll(operations.pay.assetProductsPage, ({ db, input }) =>
      productPage(db, {
        ...input,
        page: Number(input.page),
        pageSize: Number(input.pageSize),
      }),
    ),
    answerAll(operations.pay.assetBookToc, ({ db, input: { assetId } }) => tocOf(db, assetId)),
    answer(operations.pay.myAssets, ({ db, user }) => ownedBy(db, user.id)),
    answer(service.ai.ownedAssets, ({ db, user }) =>
      ownedBy(db, user.id).map(({ assetId, assetType, name }) => ({ assetId, assetType, name })),
    ),
    answer(service.ai.skillBundle, ({ input: { skillId } }) => {
      const skill = CATALOGUE.find(({ assetId }) => assetId === skillId);
      const files = skillFilesOf(skillId);
      if (!skill || !files) throw new Refusal('没有这个技能');
      // Counts UTF-8 bytes, not characters: 格 adds 3.
      const totalBytes = files.reduce((sum, { content }) => sum + Buffer.byteLength(content), 0);
      return { version: skill.version, files, fileCount: files.length, totalBytes };
    }),
  ],
};

/**
 * Sets the order of the owned products. A type that isn't listed here doesn't appear among them,
 * even if it is owned.
 */
const TYPES: readonly AssetType[] = ['BOOK', 'ENTRY', 'SKILL'];

function ownedBy(db: Database, accountId: number) {
  const owned = db
    .prepare<[number], string>('select assetId from owned_asset where accountId = ?')
    .pluck()
    .all(accountId);
  // Starts from the products, so an owned id that `productsOf` doesn't return is left out.
  return TYPES.flatMap((type) => productsOf(db, type)).filter(({ assetId }) =>
    owned.includes(assetId),
  );
}
