/** Diagnoses that a workplace physician meets often, by their ICD-10 codes. */
export const diagnoses = [
  ['E11', 'Tip 2 diyabetes mellitus'],
  ['E78', 'Lipoprotein metabolizma bozuklukları'],
  ['H83.3', 'İç kulağın gürültüye bağlı etkilenmesi'],
  ['I10', 'Esansiyel (primer) hipertansiyon'],
  ['J06', 'Akut üst solunum yolu enfeksiyonu'],
  ['J45', 'Astım'],
  ['J62', 'Silika içeren toza bağlı pnömokonyoz'],
  ['L23', 'Alerjik kontakt dermatit'],
  ['M54.5', 'Bel ağrısı'],
  ['S61', 'El bileği ve elin açık yarası'],
  ['T15', 'Gözün dış kısmında yabancı cisim'],
].map(([_id, name]) => ({ _id: _id!, name: name! }))
