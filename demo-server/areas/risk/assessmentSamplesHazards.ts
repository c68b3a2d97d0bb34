/**
 * Holds the hazard texts that sample assessments are built from, each a danger, its risk and a
 * measure against it. Hazards are written as text tables and parsed once when the module loads.
 * Two tables are grouped by section, while the machine hazards are combined with every machine of
 * every shop. Their wording has effects: assessmentSamples.ts searches the risks for words such as
 * "ölüm" or "Yangın" to set the severity, and the dangers for "bakım" or "ayar" to choose who is
 * affected.
 */
export type HazardLine = [danger: string, risk: string, measure: string]

/**
 * Reads one hazard from each line of a table. The outer trim drops the line break after the
 * opening backtick, which would otherwise give an empty first entry, and the inner one drops the
 * indentation. Cells are split at a bar with a space on both sides, so commas may stand inside a
 * cell: "Pres gürültüsü | İşitme kaybı | Presler kabine alınmalı, kulak koruyucu zorunlu
 * tutulmalı" gives three parts. The cast checks nothing: a line with a bar missing would yield a
 * shorter tuple whose measure is undefined, and a blank line in the middle an entry with an empty
 * danger.
 */
const lines = (table: string) =>
  table
    .trim()
    .split('\n')
    .map((line) => line.trim().split(' | ') as HazardLine)

/**
 * Stands at the end of both the metal and the food sections. They share this one array, so a
 * change made to it in place through either would show in both.
 */
const emergencies = lines(`
  Acil çıkış yollarının malzemeyle kapatılması | Tahliyenin gecikmesi | Kaçış yolları çizgiyle ayrılmalı, her vardiyada kontrol edilmeli
  Yangın söndürücülerin bakımsız olması | Yangının büyümesi | Söndürücüler yılda bir kontrol ettirilmeli, önleri açık tutulmalı
  Vardiyada ilkyardımcı bulunmaması | Yaralanmanın ağırlaşması | Her vardiya için yeterli sayıda sertifikalı ilkyardımcı görevlendirilmeli`)

/**
 * Keyed by section heading, with the hazards of each in the order of the table. The five sections
 * hold 4, 4, 3, 3 and 3 hazards, 17 in all. Two headings also occur in machinesByShop, but there
 * they lead to machines and here to hazards, so the two records can't stand in for each other.
 */
export const metalSections: Record<string, HazardLine[]> = {
  'Talaşlı imalat': lines(`
    Torna aynasının koruyucusuz çalıştırılması | Uzuv kaptırma | Aynaya, açıldığında tezgâhı durduran koruyucu takılmalı
    Talaşın elle temizlenmesi | Elde kesik | Talaş, tezgâh durduktan sonra kanca ve fırçayla alınmalı
    Taşlama taşının patlaması | Göz ve yüz yaralanması | Taş devrine uygun seçilmeli, siperlik ve dayama ayarı korunmalı
    Soğutma sıvısıyla cilt teması | Dermatit | Sıvının derişimi haftalık ölçülmeli, koruyucu krem verilmeli`),
  Kaynak: lines(`
    Kaynak dumanının solunması | Mesleki akciğer hastalığı | Her kaynak noktasına yerel emiş kolu kurulmalı
    Gaz tüplerinin sabitlenmemesi | Devrilme, patlama | Tüpler dik ve zincirli tutulmalı, geri tepme ventili takılmalı
    Ark ışınına maruz kalma | Göz yanığı | Kaynak alanı perdeyle ayrılmalı, otomatik kararan maske kullanılmalı
    Yanıcı malzeme yakınında sıcak çalışma | Yangın | Sıcak çalışma izni uygulanmalı, gözcü bulundurulmalı`),
  'Pres ve kesim': lines(`
    Kalıp bölgesine elle parça verilmesi | Parmak kopması | Işık perdesi ve çift el kumandası birlikte kullanılmalı
    Sac kenarlarının çıplak elle tutulması | Derin kesik | Kesilmeye dirençli eldiven ve kolluk verilmeli
    Pres gürültüsü | İşitme kaybı | Presler kabine alınmalı, kulak koruyucu zorunlu tutulmalı`),
  'Kaldırma ve taşıma': lines(`
    Asılı yükün altından geçilmesi | Ezilme, ölüm | Vinç çalışma alanı ayrılmalı, işaretçi görevlendirilmeli
    Yıpranmış sapan kullanılması | Yükün düşmesi | Sapanlar numaralanmalı, üç ayda bir muayene edilmeli
    Forklift ve yaya yollarının kesişmesi | Çarpma, ezilme | Yaya yolları bariyerle ayrılmalı, köşelere ayna konmalı`),
  'Acil durumlar': emergencies,
}

/**
 * Has the same shape as the metal sections, so code that reads one can read the other. Its four
 * sections hold 3, 4, 3 and 3 hazards, 13 in all, the last three being the shared emergencies.
 */
export const foodSections: Record<string, HazardLine[]> = {
  'Hammadde ve silolar': lines(`
    Un tozunun birikmesi | Toz patlaması | Toz emişi kurulmalı, ekipman patlayıcı ortama uygun seçilmeli
    Siloya izinsiz girilmesi | Boğulma, gömülme | Kapalı alan izni, gaz ölçümü ve gözcü zorunlu tutulmalı
    Çuvalların elle taşınması | Bel rahatsızlığı | Vakumlu kaldırıcı kullanılmalı`),
  Üretim: lines(`
    Yoğurucunun kapağı açıkken çalışması | Kol kaptırma | Kapağa emniyet anahtarı takılmalı
    Buhar hattının yalıtımsız olması | Yanık | Hatlar yalıtılmalı, vanalar etiketlenmeli
    Islak ve yağlı zemin | Kayma, düşme | Zemin kaymaz kaplanmalı, giderler açık tutulmalı
    Bant sıkışmasının çalışırken giderilmesi | El sıkışması | Bant boyunca acil durdurma ipi çekilmeli`),
  'Temizlik ve soğuk depo': lines(`
    Kostiğin elle seyreltilmesi | Kimyasal yanık | Kapalı dozaj sistemi ve göz duşu kurulmalı
    Soğutma tesisinde amonyak kaçağı | Zehirlenme | Gaz algılayıcıları havalandırmaya ve alarma bağlanmalı
    Soğuk odada kilitli kalma | Hipotermi | Kapılar içeriden açılabilmeli, içeriye alarm düğmesi konmalı`),
  'Acil durumlar': emergencies,
}

/** What a team asks at every machine. */
export const machineHazards = lines(`
  hareketli parçaların açıkta olması | Uzuv kaptırma | Sabit koruyucu takılmalı, kapaklara emniyet anahtarı konmalı
  acil durdurma butonuna erişilememesi | Yaralanmanın ağırlaşması | Buton operatörün yanına alınmalı, haftalık denenmeli
  bakımda enerjinin kesilmemesi | Ezilme, ölüm | Kilitleme ve etiketleme talimatı uygulanmalı
  gövde topraklamasının kopuk olması | Elektrik çarpması | Topraklama yenilenmeli, yılda bir ölçülmeli
  pano kapağının açık bırakılması | Elektrik çarpması, yangın | Pano kilitlenmeli, önüne yalıtkan paspas serilmeli
  besleme kablosunun ezilmesi | Kısa devre | Kablo kanala alınmalı, kaçak akım rölesi takılmalı
  gürültünün sınır değeri aşması | İşitme kaybı | Kaynak yalıtılmalı, kulak koruyucu kullanılmalı
  aydınlatmanın yetersiz olması | Hatalı işlem, göz yorgunluğu | Yerel aydınlatma eklenmeli, ölçümle doğrulanmalı
  çevresine yağ sızması | Kayma, düşme | Sızıntı giderilmeli, altına tava konmalı
  parçaların elle yüklenmesi | Bel rahatsızlığı | Ağır parçalar için kaldırma aparatı sağlanmalı
  uzun süre ayakta çalışılması | Kas-iskelet rahatsızlığı | Yorgunluk matı serilmeli, iş dönüşümü yapılmalı
  keskin kenarlı parçaların tutulması | Elde kesik | Kesilmeye dirençli eldiven verilmeli
  parça veya çapak fırlaması | Göz yaralanması | Siperlik takılmalı, koruyucu gözlük kullanılmalı
  sıcak yüzeylere temas | Yanık | Yüzeyler yalıtılmalı ve işaretlenmeli
  toz ve dumanın ortama yayılması | Solunum yolu hastalığı | Yerel emiş kurulmalı, filtreleri izlenmeli
  basınçlı hava hortumunun çıkması | Çarpma | Bağlantılara emniyet teli takılmalı
  temizlikte solvent kullanılması | Dermatit, baş dönmesi | Su bazlı temizleyiciye geçilmeli
  yetkisiz kişilerce çalıştırılması | Ağır yaralanma | Yetkili operatör listesi asılmalı, anahtarlı şalter takılmalı
  kullanma talimatının bulunmaması | Hatalı kullanım | Talimat hazırlanmalı, iş başında anlatılmalı
  periyodik kontrolün gecikmesi | Arızaya bağlı kaza | Kontrol tarihi yıllık plana işlenmeli
  önündeki geçişin daralması | Takılma, çarpma | Stok alanı çizgiyle ayrılmalı
  bol giysi ve takıyla çalışılması | Dolanma | Dar manşetli iş elbisesi verilmeli
  üstüne çıkılarak ayar yapılması | Yüksekten düşme | Korkuluklu platform kullanılmalı
  yanında yağlı bez biriktirilmesi | Yangın | Kapaklı metal atık kabı konmalı
  gece vardiyasında yalnız çalışılması | Yardımın gecikmesi | Hareketsizlik alarmı verilmeli, saat başı kontrol yapılmalı`)

/**
 * Each name is put before every machine hazard, as in "CNC torna: hareketli parçaların açıkta
 * olması", which is why those dangers start in lower case. A name must be unique across all shops,
 * not just within its own: the row codes are made from machine and danger without the shop, so a
 * second "CNC torna" elsewhere would repeat the codes of the first. A further machine adds 25 rows
 * to the large assessment, and a further shop adds a section.
 */
export const machinesByShop: Record<string, string[]> = {
  'Talaşlı imalat': ['CNC torna', 'Dik işleme merkezi', 'Üniversal freze', 'Radyal matkap'],
  'Pres ve kesim': ['Eksantrik pres', 'Abkant pres', 'Giyotin makas', 'Lazer kesim'],
  Kaynakhane: ['Kaynak robotu', 'Punta kaynağı', 'Plazma kesim', 'Boru bükme'],
  'Yüzey işlem': ['Satıh taşlama', 'Kumlama kabini', 'Toz boya hattı', 'Kürleme fırını'],
  'Montaj ve bakım': ['Montaj bandı', 'Perçin presi', 'Şerit testere', 'Çemberleme makinesi'],
}
