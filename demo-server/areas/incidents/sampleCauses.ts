/** Causes as an outline: each dash is one level down. After the text come the category, and "!" if critical. */
export interface SampleAnalysis {
  /**
   * A code from analysisMethods, from which addAnalysis looks up the definition. The hierarchy and
   * critical factor settings of the stored analysis do not come from it: addAnalysis writes 'Tree'
   * and 'WithCriticalFactor' for each sample, so a method without a tree would not fit here.
   */
  method: string
  /**
   * A code from causeLists. It decides whether the analysis is stored as 'WithCategory' and which
   * names the category codes resolve to. When it is left out, as in whyAnalyses, the analysis is
   * stored as 'WithoutCategory' and its leaves carry no category.
   */
  list?: string
  /**
   * Stored as the default visualization of the analysis, in place of the default of the method.
   * CAUSE_TREE, for instance, has 'CategoryTree' in its own table, while accidentAnalyses ask for
   * a plain 'Tree'.
   */
  view: string
  /**
   * The mark is read from the third cell, so a critical cause without a category still needs the
   * empty cell between, as in '| | !'. Category codes must exist in the chosen list, since an
   * unknown one leaves the leaf without a category. The order of rows matters too: it gives the
   * numbering, and the first critical row is the cause that a follow-up action is linked to.
   */
  causes: string
}

/** Of the grave accidents, by their danger. */
export const graveAnalyses: Record<string, SampleAnalysis> = {
  'İskeleden düşme': {
    method: 'ISHIKAWA',
    list: 'ISHIKAWA',
    view: 'Ishikawa',
    causes: `
      Çalışan emniyet kemerini bağlamadı | MAN
      - İniş sırasında bağlanacak nokta yoktu | MACHINE
      -- Düşey yaşam hattı kurulmamıştı | MACHINE | !
      - Tek kollu lanyard verilmişti | MATERIAL
      - Kısa inişlerde bağlanmamak alışkanlıktı | MAN
      Çalışan yorgundu | MAN
      - Üst üste üçüncü gün fazla mesai yapıyordu | METHOD
      -- Denize indirme tarihi öne çekilmişti | METHOD
      - Öğle molası verilmemişti | METHOD
      Yüksekte çalışma eğitimi eksikti | MAN
      - Yenileme eğitiminin süresi geçmişti | MAN
      - Uygulamalı eğitim verilmemişti | METHOD
      İskele merdiveni güvenli değildi | MACHINE
      - Üçüncü basamak eğilmişti | MACHINE
      -- Vinçle taşınan sac merdivene çarpmıştı | METHOD
      -- Hasar bildirilmemişti | MAN
      - Merdiven üstten sabitlenmemişti | MACHINE | !
      Üst katta korkuluk eksikti | MACHINE
      - Malzeme almak için sökülmüştü | METHOD
      -- Yükleme kapısı bulunmuyordu | MACHINE
      - Geri takılmasından sorumlu kimse yoktu | METHOD
      Platform kapağı kapanmıyordu | MACHINE
      İskele kurulum planı yoktu | METHOD
      - Kurulum alt işverene bırakılmıştı | METHOD
      -- Sözleşmede teslim şartı yazmıyordu | METHOD
      - Değişiklikler onaysız yapılıyordu | METHOD | !
      Çalışma izni alınmamıştı | METHOD
      - İş on dakikalık görülmüştü | MAN
      - İzin ofisi kızağa uzaktı | ENVIRONMENT
      El aletleri elde indiriliyordu | METHOD
      - Makara ve alet çantası yoktu | MATERIAL
      - Üç nokta teması sağlanamadı | MAN
      Basamaklar kaygandı | MATERIAL
      - Kaymaz kaplama aşınmıştı | MATERIAL
      - Üzerine boya ve yağ bulaşmıştı | ENVIRONMENT
      İş ayakkabısının tabanı aşınmıştı | MATERIAL
      - Değişim yılda bir kez yapılıyordu | METHOD
      - Depoda uygun numara kalmamıştı | MATERIAL
      Farklı sistemlerin parçaları karışmıştı | MATERIAL
      - Parçalar aynı sahada depolanıyordu | ENVIRONMENT
      Günlük iskele kontrolü yapılmadı | MEASUREMENT
      - Kontrol sorumlusu izindeydi | MAN
      -- Yerine kimse görevlendirilmemişti | METHOD | !
      - Kontrol formunda merdiven maddesi yoktu | MEASUREMENT
      İskele etiketi güncel değildi | MEASUREMENT
      - Yeşil etiket üç hafta önce asılmıştı | MEASUREMENT
      - Etikette geçerlilik tarihi yoktu | METHOD
      Ramak kalalar değerlendirilmemişti | MEASUREMENT
      - Aynı iskelede iki bildirim vardı | MEASUREMENT
      - Bildirimler ayda bir okunuyordu | METHOD
      Aydınlatma yetersizdi | ENVIRONMENT
      - Projektörlerden ikisi arızalıydı | MACHINE
      -- Arıza kaydı dokuz gündür açıktı | MEASUREMENT
      - Blok, merdiveni gölgede bırakıyordu | ENVIRONMENT
      Hava yağışlı ve rüzgârlıydı | ENVIRONMENT
      - İşi durdurma sınırı belirlenmemişti | METHOD
      - Sahada rüzgâr ölçer yoktu | MEASUREMENT
      İskelenin dibi dağınıktı | ENVIRONMENT
      - Hurda profiller kaldırılmamıştı | MATERIAL
      - Vardiya sonu temizliği atlanmıştı | METHOD`,
  },
  'Ergimiş metal sıçraması': {
    method: 'CAUSE_TREE',
    list: 'GENERAL',
    view: 'CategoryTree',
    causes: `
      Ocağa ıslak hurda şarj edildi | PROCEDURE_IGNORED
      - Hurda açık sahada yağmur altında bekledi | PLANNING
      -- Kapalı hurda sahası yatırımı ertelenmişti | PLANNING | !
      - Şarjdan önce nem kontrolü yapılmadı | SUPERVISION
      Ön ısıtma için yazılı talimat yoktu | PROCEDURE_MISSING | !
      Sıçrama siperi açık bırakılmıştı | GUARDING
      - Siperin pistonu iki haftadır arızalıydı | MAINTENANCE
      Ocak kapağının bakımı gecikmişti | MAINTENANCE
      Operatör alüminize ceket giymiyordu | SUPERVISION
      - Vardiya amiri iki ocağa birden bakıyordu | PLANNING
      Operatör bu ocakta yeniydi | KNOWLEDGE
      Kaza gece vardiyasının son saatinde oldu | FATIGUE`,
  },
}

/**
 * Both languages share one shape, with the same categories in the same order, so a change to one
 * belongs in the other as well. The five rows are numbered 1, 1.1, 1.1.1, 2 and 2.1, and 1.1.1 is
 * the critical one. Categories come from GENERAL and sit at its lower levels, so a filter by a
 * wider category also finds these analyses: JOB matches through GUARDING and PROCEDURE_IGNORED,
 * ORGANISATION through SUPERVISION and PLANNING, and PERSONAL through KNOWLEDGE.
 */
export const accidentAnalyses: Record<'tr' | 'en', SampleAnalysis> = {
  tr: {
    method: 'CAUSE_TREE',
    list: 'GENERAL',
    view: 'Tree',
    causes: `
      Çalışan tehlikeli bölgeye girdi | KNOWLEDGE
      - Koruyucu donanım yerinde değildi | GUARDING
      -- Günlük kontrol yapılmadı | SUPERVISION | !
      İş talimata göre yapılmadı | PROCEDURE_IGNORED
      - Teslim süresi çok kısaydı | PLANNING`,
  },
  en: {
    method: 'CAUSE_TREE',
    list: 'GENERAL',
    view: 'Tree',
    causes: `
      The person entered the danger zone | KNOWLEDGE
      - The guard was not in place | GUARDING
      -- Nobody had checked it that day | SUPERVISION | !
      The job was not done as instructed | PROCEDURE_IGNORED
      - The deadline was too tight | PLANNING`,
  },
}

/** For findings and near misses. */
export const whyAnalyses: Record<'tr' | 'en', SampleAnalysis> = {
  tr: {
    method: 'FIVE_WHYS',
    view: 'Tree',
    causes: `
      Tehlike vardiya boyunca fark edilmedi
      - Saha turu yapılmadı
      -- Vardiya amiri üretime destek veriyordu
      --- İzinli çalışanların yerine kimse planlanmıyor | | !`,
  },
  en: {
    method: 'FIVE_WHYS',
    view: 'Tree',
    causes: `
      Nobody noticed the hazard during the shift
      - The round was skipped
      -- The supervisor was helping on the line
      --- No cover is planned for people on leave | | !`,
  },
}
