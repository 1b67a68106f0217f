import { useTexts } from '../l10n/useTexts';

const names = ['back', 'close', 'clear', 'showPassword', 'hidePassword', 'increase', 'decrease', 'loading', 'actions', 'saveLog'] as const;

type LabelName = (typeof names)[number];

/** What a screen reader says for controls that show only a picture, in the order of `names`. */
const labels: Readonly<Record<string, readonly string[]>> = {
  en: ['Back', 'Close', 'Clear', 'Show password', 'Hide password', 'Increase', 'Decrease', 'Loading', 'Actions', 'Save diagnostic log'],
  ar: ['رجوع', 'إغلاق', 'مسح', 'إظهار كلمة المرور', 'إخفاء كلمة المرور', 'زيادة', 'تقليل', 'جارٍ التحميل', 'إجراءات', 'حفظ سجل التشخيص'],
  es: [
    'Atrás',
    'Cerrar',
    'Borrar',
    'Mostrar contraseña',
    'Ocultar contraseña',
    'Aumentar',
    'Disminuir',
    'Cargando',
    'Acciones',
    'Guardar registro de diagnóstico',
  ],
  id: [
    'Kembali',
    'Tutup',
    'Hapus',
    'Tampilkan kata sandi',
    'Sembunyikan kata sandi',
    'Tambah',
    'Kurangi',
    'Memuat',
    'Tindakan',
    'Simpan log diagnostik',
  ],
  ko: ['뒤로', '닫기', '지우기', '비밀번호 표시', '비밀번호 숨기기', '늘리기', '줄이기', '로드 중', '작업', '진단 로그 저장'],
  ms: [
    'Kembali',
    'Tutup',
    'Kosongkan',
    'Tunjukkan kata laluan',
    'Sembunyikan kata laluan',
    'Tambah',
    'Kurangkan',
    'Memuatkan',
    'Tindakan',
    'Simpan log diagnostik',
  ],
  pt: [
    'Voltar',
    'Fechar',
    'Limpar',
    'Mostrar senha',
    'Ocultar senha',
    'Aumentar',
    'Diminuir',
    'Carregando',
    'Ações',
    'Salvar registro de diagnóstico',
  ],
  th: ['กลับ', 'ปิด', 'ล้าง', 'แสดงรหัสผ่าน', 'ซ่อนรหัสผ่าน', 'เพิ่ม', 'ลด', 'กำลังโหลด', 'การดำเนินการ', 'บันทึกไฟล์วินิจฉัย'],
  tr: [
    'Geri',
    'Kapat',
    'Temizle',
    'Şifreyi göster',
    'Şifreyi gizle',
    'Artır',
    'Azalt',
    'Yükleniyor',
    'İşlemler',
    'Tanılama günlüğünü kaydet',
  ],
  vi: ['Quay lại', 'Đóng', 'Xóa', 'Hiện mật khẩu', 'Ẩn mật khẩu', 'Tăng', 'Giảm', 'Đang tải', 'Thao tác', 'Lưu nhật ký chẩn đoán'],
  Hans: ['返回', '关闭', '清除', '显示密码', '隐藏密码', '增加', '减少', '正在加载', '操作', '保存诊断日志'],
  Hant: ['返回', '關閉', '清除', '顯示密碼', '隱藏密碼', '增加', '減少', '正在載入', '操作', '儲存診斷記錄'],
};

export function useLabels(): (name: LabelName) => string {
  const { locale } = useTexts();
  const words = labels[locale.script ?? locale.language] ?? labels.en;
  return (name) => words?.[names.indexOf(name)] ?? name;
}
