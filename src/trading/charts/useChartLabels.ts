import { useTexts } from '../../l10n/useTexts';

const names = ['fullScreen', 'verticalView', 'filledCandle', 'unfilledCandle', 'ohlc', 'filledLine', 'unfilledLine'] as const;

type ChartLabel = (typeof names)[number];

/** What a screen reader says for the chart's pictures, in the order of `names`. */
const labels: Readonly<Record<string, readonly string[]>> = {
  en: ['Full screen', 'Vertical view', 'Candles', 'Hollow candles', 'Bars', 'Area', 'Line'],
  ar: ['ملء الشاشة', 'العرض العمودي', 'شموع', 'شموع مفرغة', 'أعمدة', 'مساحة', 'خط'],
  es: ['Pantalla completa', 'Vista vertical', 'Velas', 'Velas huecas', 'Barras', 'Área', 'Línea'],
  id: ['Layar penuh', 'Tampilan vertikal', 'Candle', 'Candle kosong', 'Batang', 'Area', 'Garis'],
  ko: ['전체 화면', '세로 보기', '캔들', '빈 캔들', '바', '영역', '선'],
  ms: ['Skrin penuh', 'Paparan menegak', 'Lilin', 'Lilin berongga', 'Bar', 'Kawasan', 'Garis'],
  pt: ['Tela cheia', 'Visualização vertical', 'Candles', 'Candles vazios', 'Barras', 'Área', 'Linha'],
  th: ['เต็มหน้าจอ', 'มุมมองแนวตั้ง', 'แท่งเทียน', 'แท่งเทียนกลวง', 'แท่ง', 'พื้นที่', 'เส้น'],
  tr: ['Tam ekran', 'Dikey görünüm', 'Mumlar', 'İçi boş mumlar', 'Çubuklar', 'Alan', 'Çizgi'],
  vi: ['Toàn màn hình', 'Chế độ xem dọc', 'Nến', 'Nến rỗng', 'Thanh', 'Vùng', 'Đường'],
  Hans: ['全屏', '竖屏显示', '蜡烛图', '空心蜡烛图', '美国线', '面积图', '折线图'],
  Hant: ['全螢幕', '直向顯示', '蠟燭圖', '空心蠟燭圖', '美國線', '面積圖', '折線圖'],
};

export function useChartLabels(): (name: ChartLabel) => string {
  const { locale } = useTexts();
  const words = labels[locale.script ?? locale.language] ?? labels.en;
  return (name) => words?.[names.indexOf(name)] ?? name;
}
