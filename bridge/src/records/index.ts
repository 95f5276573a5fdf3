export type * from './cases';
export type * from './chats';
export type * from './files';
export type * from './knowledge';
export type * from './notes';
export type * from './persons';
export type * from './snapshots';
