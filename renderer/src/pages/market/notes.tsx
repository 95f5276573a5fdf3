/** Shown only while nobody is signed in. */
export function GuestNote({ onLogin }: { onLogin: () => void }) {
  // `onLogin` only has to open the login dialog. The promise in the text, that the chosen item
  // opens by itself afterwards, is kept by `Market`, which holds on to that item.
  return (
    <aside className="card market-note">
      <div>
        <h3>未登录也能逛</h3>
        <ul>
          <li>三类资产（书籍 / AI注入 / 技能）与分类筛选，无需登录即可浏览。</li>
          <li>
            <b>查看详情</b>需要先登录 ——
            点「查看详情」会提示登录，登录成功后自动打开刚才点的那一项。
          </li>
        </ul>
      </div>
      <button type="button" className="btn btn-primary" onClick={onLogin}>
        去登录
      </button>
    </aside>
  );
}

/**
 * `Market` shows this above the entry packs only, to guests and signed-in users alike.
 */
export function InjectionNote() {
  return (
    <aside className="card market-note">
      <div>
        <h3>什么是「AI 注入」</h3>
        <ul>
          <li>
            <b>书的浓缩版</b>
            ：由整本书蒸馏而来 —— 去掉命例与铺陈，只留概念、口诀与判法，一条词条一个知识点。
          </li>
          <li>
            「AI
            研习」会直接引用这些词条作答，相当于让一个熟读此书的人在旁边帮你分析；词条本身也能在知识库「我的词条」里逐条阅读。
          </li>
          <li>
            <b>没有正文</b>：词条包只收录词条，不提供整本阅读。
          </li>
        </ul>
      </div>
    </aside>
  );
}
