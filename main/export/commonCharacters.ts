import { deflateSync, inflateSync } from 'node:zlib';

/** Each radical with the character that it looks like, unless Unicode normalization knows it. */
const RADICALS =
  '⺀丶⺁厂⺂乛⺃乚⺄乙⺅亻⺆冂⺇几⺈刀⺉刂⺊卜⺋卩⺌小⺍小⺎尢⺏尣⺐尢⺑尣⺒巳⺓幺⺔彑⺕彐' +
  '⺖忄⺗心⺘扌⺙攵⺛旡⺜日⺝月⺞歺⺠民⺡氵⺢氺⺣灬⺤爫⺥爫⺦丬⺧牛⺨犭⺩王⺪疋⺫目⺬示⺭礻' +
  '⺮竹⺯糹⺰纟⺱罓⺲罒⺳罓⺴罓⺵罒⺶羊⺷羊⺸羋⺹耂⺺肀⺻聿⺼肉⺽臼⺾艹⺿艹⻀艹⻁虎⻂衤⻃覀' +
  '⻄西⻅见⻆角⻇角⻈讠⻉贝⻊足⻋车⻌辶⻍辶⻎辶⻏邑⻐钅⻑長⻒镸⻓长⻔门⻕阜⻖阝⻗雨⻘青⻙韦' +
  '⻚页⻛风⻜飞⻝食⻞飠⻟飠⻠饣⻡首⻢马⻣骨⻤鬼⻥鱼⻦鸟⻧鹵⻨麦⻩黄⻪黾⻫齊⻬齐⻭齒⻮齿⻯龍' +
  '⻰龙⻱龜⻲龜';

const COMMON = new Map(
  Array.from({ length: RADICALS.length / 2 }, (_, i) => [RADICALS[2 * i], RADICALS[2 * i + 1]]),
);

/** Each line of a table has a glyph and the code of its character, such as `<03> <4E59>`. */
const withCommonCodes = (glyphs: string): string =>
  glyphs.replace(/(?<=^<\w+> <)2[EF]\w\w(?=>$)/gm, (code) => {
    const radical = String.fromCharCode(parseInt(code, 16));
    const common = COMMON.get(radical) ?? radical.normalize('NFKC');
    return common.charCodeAt(0).toString(16).toUpperCase();
  });

/**
 * Fonts draw the character 乙 and the radical ⼄ with the same glyph, and the browser writes the
 * radical into a PDF. Readers would not find 乙 in it, and would copy the radical. This appends
 * tables with the common characters, which replace those of the browser.
 */
export function withCommonCharacters(pdf: Uint8Array): Uint8Array {
  const bytes = Buffer.from(pdf);
  const text = bytes.toString('latin1');
  const end = /trailer\n<<([^]*?)>>\nstartxref\n(\d+)\n%%EOF\s*$/.exec(text.slice(-2000));
  if (!end) return pdf;
  const tables = new Set(Array.from(text.matchAll(/\/ToUnicode (\d+) 0 R/g), ([, id]) => id));
  const added: Buffer[] = [Buffer.from('\n')];
  let length = bytes.length + 1;
  let places = '';
  const streams = /\n(\d+) 0 obj\n<<\/Filter \/FlateDecode\n\/Length (\d+)>> stream\n/g;
  for (const { 0: head, 1: id, 2: size, index } of text.matchAll(streams)) {
    if (!tables.has(id)) continue;
    const start = index + head.length;
    const glyphs = inflateSync(bytes.subarray(start, start + Number(size))).toString('latin1');
    const common = withCommonCodes(glyphs);
    if (common === glyphs) continue;
    const data = deflateSync(common);
    const object = Buffer.concat([
      Buffer.from(`${id} 0 obj\n<</Filter /FlateDecode\n/Length ${data.length}>> stream\n`),
      data,
      Buffer.from('\nendstream\nendobj\n'),
    ]);
    places += `${id} 1\n${String(length).padStart(10, '0')} 00000 n \n`;
    added.push(object);
    length += object.length;
  }
  if (!places) return pdf;
  const [, trailer, previous] = end;
  added.push(
    Buffer.from(
      `xref\n${places}trailer\n<<${trailer}\n/Prev ${previous}>>\nstartxref\n${length}\n%%EOF\n`,
    ),
  );
  return Buffer.concat([bytes, ...added]);
}
