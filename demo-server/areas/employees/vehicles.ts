/*
 * Seeds a fixed table of vehicles as 'company-vehicle' samples, each filed under one site but able
 * to refer to several companies.
 */
import { defineArea } from '../../areas.ts'
import { daysAgo } from '../../seed/random.ts'

type Sample = [
  sites: number[],
  name: string,
  vehicleType: 'BUS' | 'MINIBUS' | 'CAR',
  plate: string,
  capacity: number,
  route: string,
]

const vehicles: Sample[] = [
  [[0], 'Gebze sabah servisi', 'BUS', '41 YM 4107', 46, 'Darıca 06.45 · Çayırova 07.05 · Fabrika 07.30'],
  [[0], 'Gebze gece servisi', 'MINIBUS', '41 YM 4112', 17, 'Fabrika 23.45 · Gebze merkez 00.10'],
  [[1], 'Konya servisi', 'MINIBUS', '42 DM 118', 19, 'Selçuklu 07.10 · Tesis 07.40'],
  [[2], 'Tersane servisi 1', 'BUS', '34 MVK 201', 50, 'Kartal 06.50 · Pendik 07.10 · Tersane 07.40'],
  [[2], 'Saha aracı', 'CAR', '34 MVK 015', 4, 'Vardiya amirlerinin saha içi aracı'],
  [[3, 4], 'Ege ortak servisi', 'MINIBUS', '35 KT 660', 16, 'İki işyerinin ortak hattı'],
]

export default defineArea({
  seeds: {
    vehicles: {
      fill({ samples, sites }) {
        for (const [
          index,
          [at, name, vehicleType, licensePlate, capacity, description],
        ] of vehicles.entries()) {
          // The first index owns the record and names its creator, while the whole list becomes
          // companyRefs: [3, 4] files the vehicle under site 3 and refers to the companies of
          // both. The indexes count on at least five sites in a fixed order. Creation dates step
          // by 31 days, from 300 days ago for the first row to 145 for the sixth.
          const site = sites[at[0]!]!
          samples.add('company-vehicle', site, {
            name,
            vehicleType,
            licensePlate,
            capacity,
            description,
            companyRefs: at.map((one) => sites[one]!.companyRef),
            createdByRef: site.safety,
            creationDate: daysAgo(300 - index * 31),
          })
        }
      },
    },
  },
})
