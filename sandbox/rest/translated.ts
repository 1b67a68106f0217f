/** Order of the columns below. */
const languages = ['ar', 'es', 'id', 'ko', 'ms', 'pt', 'th', 'tr', 'vi', 'zh-hans', 'zh-hant'];

/** Names that the app cannot translate, because the API has no text keys for them. */
const names: Readonly<Record<string, readonly string[]>> = {
  'Trading account': [
    'حساب التداول',
    'Cuenta de trading',
    'Akun trading',
    '거래 계좌',
    'Akaun dagangan',
    'Conta de negociação',
    'บัญชีเทรด',
    'İşlem hesabı',
    'Tài khoản giao dịch',
    '交易账户',
    '交易帳戶',
  ],
  'E-wallet': [
    'المحفظة الإلكترونية',
    'Monedero electrónico',
    'E-wallet',
    '전자지갑',
    'E-wallet',
    'Carteira eletrônica',
    'กระเป๋าเงิน',
    'E-cüzdan',
    'Ví điện tử',
    '电子钱包',
    '電子錢包',
  ],
  'E-wallets': [
    'محافظ إلكترونية',
    'Monederos electrónicos',
    'E-wallet',
    '전자지갑',
    'E-wallet',
    'Carteiras eletrônicas',
    'กระเป๋าเงิน',
    'E-cüzdanlar',
    'Ví điện tử',
    '电子钱包',
    '電子錢包',
  ],
  'Bank card': [
    'بطاقة مصرفية',
    'Tarjeta bancaria',
    'Kartu bank',
    '은행 카드',
    'Kad bank',
    'Cartão bancário',
    'บัตรธนาคาร',
    'Banka kartı',
    'Thẻ ngân hàng',
    '银行卡',
    '銀行卡',
  ],
  'Bank transfer': [
    'تحويل مصرفي',
    'Transferencia bancaria',
    'Transfer bank',
    '은행 송금',
    'Pindahan bank',
    'Transferência bancária',
    'โอนเงินผ่านธนาคาร',
    'Banka havalesi',
    'Chuyển khoản ngân hàng',
    '银行转账',
    '銀行轉賬',
  ],
  Bank: ['البنك', 'Banco', 'Bank', '은행', 'Bank', 'Banco', 'ธนาคาร', 'Banka', 'Ngân hàng', '银行', '銀行'],
  Transfer: [
    'تحويل',
    'Transferencia',
    'Transfer',
    '이체',
    'Pindahan',
    'Transferência',
    'โอนเงิน',
    'Transfer',
    'Chuyển tiền',
    '转账',
    '轉賬',
  ],
  Bonus: ['مكافأة', 'Bono', 'Bonus', '보너스', 'Bonus', 'Bônus', 'โบนัส', 'Bonus', 'Tiền thưởng', '赠金', '贈金'],
  Rebate: ['استرداد نقدي', 'Reembolso', 'Rebate', '리베이트', 'Rebat', 'Rebate', 'เงินคืน', 'Komisyon iadesi', 'Hoàn phí', '返佣', '回贈'],
  Education: ['التعليم', 'Formación', 'Edukasi', '교육', 'Pendidikan', 'Educação', 'ความรู้', 'Eğitim', 'Kiến thức', '学习', '學習'],
};

/** A name in the caller's language, such as `es-MX` or `zh-hant`. Others stay as they are. */
export function translated(name: string, language: string): string {
  const tag = language.toLowerCase();
  const exact = languages.indexOf(tag);
  const column = exact < 0 ? languages.findIndex((each) => each.slice(0, 2) === tag.slice(0, 2)) : exact;
  return names[name]?.[column] ?? name;
}
