/**
 * All tables. When an older file is opened, it gets the tables and columns that it lacks. A new column
 * for a text that users edit needs `default ''`, because a form takes the null of older rows for a
 * change.
 */
export const SCHEMA_TABLES = `
create table if not exists person_group (
  id integer primary key autoincrement,
  groupName varchar(128),
  sortOrder integer default 0,
  createTime timestamp,
  updateTime timestamp
);

create table if not exists person_info (
  id integer primary key autoincrement,
  groupId integer(32),
  uid varchar(128),
  name varchar(256),
  gender integer(2),
  bornDate varchar(32),
  bazi varchar(32),
  dateType varchar(4),
  monthType varchar(4),
  city varchar(128),
  longitude REAL,
  latitude REAL,
  remark varchar(500),
  source varchar(16) default 'new',
  fateCode varchar(64),
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists mingpan_note (
  id integer primary key autoincrement,
  personUid varchar(128),
  note text,
  createTime varchar(32),
  updateTime varchar(32),
  noteUid varchar(64),
  chartKey varchar(64),
  noteTime integer,
  deleted integer default 0,
  syncName varchar(256),
  syncedTime integer
);

create table if not exists star_miaowang_table (
  id integer primary key autoincrement,
  starCode varchar(128),
  zi varchar(4),
  chou varchar(4),
  yin varchar(4),
  mao varchar(4),
  chen varchar(4),
  si varchar(4),
  wu varchar(4),
  wei varchar(4),
  shen varchar(4),
  you varchar(4),
  xu varchar(4),
  hai varchar(4)
);

create table if not exists settings (
  key varchar(64) primary key,
  value text
);

create table if not exists person_stat (
  uid varchar(128) primary key,
  mingDizhi varchar(4),
  ziweiDizhi varchar(4),
  updateTime varchar(32)
);

create table if not exists chart_snapshot (
  id integer primary key autoincrement,
  personUid varchar(128),
  shushuId varchar(32),
  panType varchar(16),
  data text,
  updateTime varchar(32)
);

create table if not exists study_progress (
  id integer primary key autoincrement,
  lessonId varchar(128) not null,
  status varchar(16) default 'started',
  score integer default 0,
  updateTime varchar(32)
);

create table if not exists study_note (
  id integer primary key autoincrement,
  personUid varchar(128),
  content text not null,
  lessonId varchar(128),
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists study_wrong (
  id integer primary key autoincrement,
  quizId varchar(128) not null,
  question text,
  answer text,
  userAnswer text,
  createTime varchar(32)
);

create table if not exists study_chat (
  id integer primary key autoincrement,
  scene varchar(32) not null default 'study_interpret',
  title varchar(64),
  caseJson text,
  summary text,
  summaryUpToMsgId integer,
  summaryTokens integer,
  summaryTime varchar(32),
  summaryVersion integer default 0,
  recordNo varchar(64),
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists study_chat_msg (
  id integer primary key autoincrement,
  chatId integer not null,
  role varchar(16) not null,
  content text,
  refChart integer default 0,
  isErr integer default 0,
  createTime varchar(32),
  caseNames text,
  charts text
);

create table if not exists custom_skill (
  id integer primary key autoincrement,
  name varchar(64) not null,
  subtitle varchar(128),
  category varchar(16) not null default 'ZIWEI',
  content text not null,
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists mingpan_tag (
  id integer primary key autoincrement,
  personUid varchar(128) not null,
  tag varchar(128) not null,
  kind varchar(16) default 'geju',
  source varchar(16) default 'ai',
  createTime varchar(32),
  unique (personUid, tag, kind)
);

create table if not exists pan_summary (
  personUid varchar(128) primary key,
  summary text,
  keywords text,
  updateTime varchar(32)
);

create table if not exists kb_entry (
  id varchar(64) primary key,
  source varchar(64),
  refId varchar(64),
  level varchar(16),
  section varchar(128),
  title varchar(256),
  body text,
  note text,
  starNames text,
  palaceNames text,
  patternNames text,
  sihua text,
  tags text,
  fateUid varchar(128),
  fromAiRecord varchar(64),
  createTime varchar(32),
  updateTime varchar(32),
  generated varchar(64)
);

create table if not exists kb_folder (
  id integer primary key autoincrement,
  parentId integer default 0,
  name varchar(128),
  sortOrder integer default 0,
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists kb_entry_folder (
  entryId varchar(64),
  folderId integer
);

create table if not exists user_liuyao_info (
  id integer primary key autoincrement,
  uid varchar(128),
  title varchar(256),
  question text,
  description text,
  category varchar(32),
  guaZhu varchar(64),
  askTime varchar(32),
  method varchar(16),
  numberRaw varchar(64),
  yaoRaw varchar(32),
  yaoDetail varchar(128),
  benGua varchar(32),
  bianGua varchar(32),
  gong varchar(8),
  chartJson text,
  feedback varchar(500),
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists user_qimen_info (
  id integer primary key autoincrement,
  uid varchar(128),
  title varchar(256),
  question text,
  description text,
  category varchar(32),
  qzhu varchar(64),
  askTime varchar(32),
  mode varchar(16),
  juMethod varchar(16),
  dun varchar(8),
  juNumber integer,
  yuan varchar(8),
  jieQi varchar(16),
  siZhu varchar(64),
  xunShou varchar(8),
  chartJson text,
  feedback varchar(500),
  createTime varchar(32),
  updateTime varchar(32)
);

create table if not exists case_category (
  id integer primary key autoincrement,
  scope varchar(16) not null default 'zhanbu',
  name varchar(32) not null,
  sortOrder integer not null default 0,
  builtin integer not null default 0,
  fallback integer not null default 0,
  createTime varchar(32),
  updateTime varchar(32),
  unique (scope, name)
);
`;

export interface SchemaIndex {
  name: string;
  table: string;
  columns: string[];
  unique?: true;
}

/** Created after missing columns were added and duplicate rows repaired. */
export const SCHEMA_INDEXES: readonly SchemaIndex[] = [
  { name: 'idx_person_uid', table: 'person_info', columns: ['uid'], unique: true },
  { name: 'idx_person_group', table: 'person_info', columns: ['groupId'] },
  { name: 'idx_note_uid', table: 'mingpan_note', columns: ['personUid'] },
  { name: 'idx_note_sync', table: 'mingpan_note', columns: ['noteUid'] },
  { name: 'idx_miaowang_star', table: 'star_miaowang_table', columns: ['starCode'], unique: true },
  { name: 'idx_study_note_uid', table: 'study_note', columns: ['personUid'] },
  { name: 'idx_study_wrong_quiz', table: 'study_wrong', columns: ['quizId'] },
  { name: 'idx_study_chat_msg_chat', table: 'study_chat_msg', columns: ['chatId'] },
  { name: 'idx_mingpan_tag_uid', table: 'mingpan_tag', columns: ['personUid'] },
  { name: 'idx_kb_entry_tags', table: 'kb_entry', columns: ['tags'] },
  { name: 'idx_kb_entry_fate', table: 'kb_entry', columns: ['fateUid'] },
  { name: 'idx_kb_entry_time', table: 'kb_entry', columns: ['updateTime'] },
  { name: 'idx_kb_folder_parent', table: 'kb_folder', columns: ['parentId'] },
  { name: 'idx_kb_entry_folder_entry', table: 'kb_entry_folder', columns: ['entryId'] },
  { name: 'idx_user_liuyao_uid', table: 'user_liuyao_info', columns: ['uid'] },
  { name: 'idx_user_liuyao_asktime', table: 'user_liuyao_info', columns: ['askTime'] },
  { name: 'idx_user_liuyao_gua', table: 'user_liuyao_info', columns: ['benGua'] },
  { name: 'idx_user_qimen_uid', table: 'user_qimen_info', columns: ['uid'] },
  { name: 'idx_user_qimen_asktime', table: 'user_qimen_info', columns: ['askTime'] },
  { name: 'idx_user_qimen_ju', table: 'user_qimen_info', columns: ['dun', 'juNumber'] },
  { name: 'idx_case_category_scope', table: 'case_category', columns: ['scope', 'sortOrder'] },
];
