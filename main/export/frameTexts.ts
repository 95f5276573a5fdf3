/**
 * The texts around a document's content, in simplified or traditional characters like the content.
 */
const SIMPLIFIED = {
  exportedAt: '导出时间：',
  origin: '本文件由Vond导出于本地生成，仅供个人学习参考',
  site: '扫码访问Vond官网',
  siteOffers: '获取最新版本与更新说明',
  pageFoot: 'Vond · 本地导出',
};

const TRADITIONAL: typeof SIMPLIFIED = {
  exportedAt: '導出時間：',
  origin: '本文件由Vond導出於本地生成，僅供個人學習參考',
  site: '掃碼訪問Vond官網',
  siteOffers: '獲取最新版本與更新說明',
  pageFoot: 'Vond · 本地導出',
};

export const frameTexts = (isTraditional = false) => (isTraditional ? TRADITIONAL : SIMPLIFIED);
