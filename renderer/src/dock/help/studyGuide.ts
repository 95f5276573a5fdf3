import type { HelpBlock } from '../../ui/HelpBlocks';

interface GuideSection {
  id: string;
  title: string;
  blocks: readonly HelpBlock[];
}

interface GuideChapter {
  id: string;
  title: string;
  desc: string;
  sections: readonly GuideSection[];
}

export type HelpFocus = 'study' | 'ziwei' | 'bazi' | 'liuyao' | 'qimen';

/** Where the guide opens beside each page. */
export const FOCUS: Readonly<Record<HelpFocus, { chapter: string; section: string }>> = {
  ziwei: { chapter: 'cases', section: 'case-chart' },
  bazi: { chapter: 'cases', section: 'case-chart' },
  liuyao: { chapter: 'cases', section: 'case-liuyao-qimen' },
  qimen: { chapter: 'cases', section: 'case-liuyao-qimen' },
  study: { chapter: 'chat', section: 'chat-what' },
};

export const STUDY_GUIDE_FOOTER = 'Vondrel · 传统文化研习辅助工具';

export const STUDY_GUIDE: readonly [GuideChapter, ...GuideChapter[]] = [
  {
    id: 'chat',
    title: '四、AI 研习对话怎么用',
    desc: '参考书 · 技能 · 引用案例 · 引用批注，以及回答的几种形态',
    sections: [
      {
        id: 'chat-what',
        title: '4.1 对话能干什么',
        blocks: [
          {
            k: 'p',
            t: '不带命盘时，可以直接问**概念、古籍与术语**；带上命盘以后，AI 会结合整盘事实来答。命盘从「研习案例」里选，也可以在盘面右侧的 **AI 研习** 面板里直接用当前这张盘。',
          },
          {
            k: 'ul',
            items: [
              '**最多 3 个案例**，第一个是**主案例**：发送与导出都以它为准。',
              '三张都是**紫微**命盘时会一起送出，适合合盘与对比；八字、六爻、奇门只送主案例这一张。',
              '六爻卦例与奇门案例在选择窗口的「测卦」页签里，先在各自的页面保存案例，这里才看得到。',
            ],
          },
          {
            k: 'note',
            t: '在盘面上打开「研习」开关，停在某一宫、某颗星或八字的某一格上，浮窗里的「🔮 AI 解读」会把问题写进右侧面板的输入框。看过、改过，再按发送。',
          },
        ],
      },
      {
        id: 'chat-pills',
        title: '4.2 输入区的几个 pill',
        blocks: [
          {
            k: 'table',
            rows: [
              ['按钮', '作用'],
              ['📎 引用案例', '开着时，每次提问都带上命盘；关掉后只问概念，不带盘。'],
              ['📚 参考书', '从词条包里选，最多 4 本。回答会优先取与问题相关的条目。'],
              ['⚙ 技能', '规定 AI 按哪一套步骤来读。官方技能与自建技能一次只能用一个。'],
              ['📝 引用批注', '把你写在这张盘上的批注一起送出；没有批注时不显示。'],
            ],
          },
          {
            k: 'warn',
            t: '第一次引用批注会先征求同意。批注里的姓名换成「档案A」，手机号、微信、QQ 与邮箱会被隐去。同意可以在「设置 → AI 通道」里收回。',
          },
        ],
      },
      {
        id: 'chat-answer',
        title: '4.3 回答的形态',
        blocks: [
          {
            k: 'ul',
            items: [
              '回答**逐字出现**，里面可以有表格与图；随时可按「⏹ 停止」，已经写出的部分会保留。',
              '每段对话都**自动保存**，连同当时的案例；从会话列表里可以接着问。',
              '对话很长时，早期内容会**压缩成摘要**再送给模型，原文一直都在。',
              '选中回答里的一段文字，可以复制或**存入笔记**。',
              '「导出」可得到 PDF、HTML 或长图，盘面与图表都在原来的位置。',
            ],
          },
          { k: 'note', t: '回答是研习的材料，不是决定。拿不准的地方，回到盘上和原文里去核对。' },
        ],
      },
    ],
  },
];
