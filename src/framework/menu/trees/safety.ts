/*
 * Builds the safety part of the menu in two alternative shapes, chosen by the user's `menuStyle`.
 * 'Package' shows one parent entry with the areas below it, 'Cartridge' shows the areas side by
 * side, and the last two entries carry no such condition. Entries that both shapes need are
 * constants, so that a change to one reaches both.
 */
import type { MenuItem } from '../menuItem'

const audits: MenuItem = {
  label: 'INSPECTION.AUDIT',
  sref: 'audit-reports',
  icon: 'fa-magnifying-glass-chart',
  module: 'audit',
}

/**
 * Stands in both shapes. Keep `visible` off this constant: as a child of the package it has no
 * condition of its own, and the side-by-side copy gets one below.
 */
const protectiveEquipment: MenuItem = {
  label: 'PPE_ITEM.TITLE',
  icon: 'fa-helmet-safety',
  module: 'PPE',
  active: "state.includes('company.ppes.**')",
}

/** All areas of safety under one entry. */
const inOnePackage: MenuItem = {
  label: 'MENU.SAFETY.SAFETY',
  icon: 'fa-shield-halved',
  module: 'safety',
  visible: "user.menuStyle == 'Package'",
  subItems: [
    { label: 'RISK_ASSESSMENT.NAME', icon: 'fa-traffic-light', module: 'RISK_ASSESSMENT' },
    { label: 'MENU.SAFETY.TRAINING.TRAINING', icon: 'fa-graduation-cap', module: 'TRAINING', subItems: [] },
    {
      label: 'INSPECTION.MENU_PARENT',
      icon: 'fa-clipboard-check',
      module: 'ncrSet || checklist',
      subItems: [audits],
    },
    protectiveEquipment,
  ],
}

/** Each area on its own. */
const asCartridges: MenuItem[] = [
  {
    label: 'INSPECTION.OBSERVATION',
    icon: 'fa-clipboard-check',
    module: 'ncrSet || checklist',
    subItems: [audits],
  },
  {
    label: 'EMERGENCY_PLAN.EMERGENCY_MANAGEMENT',
    sref: 'emergencyPlans({companyId:export.company._id})',
    icon: 'fa-fire-extinguisher',
    module: 'EMERGENCY_PLAN',
    active: "state.includes('emergencyPlans.**')",
  },
  { label: 'INCIDENT.MANAGEMENT', icon: 'fa-user-injured', module: 'incident || nearmiss' },
  {
    label: 'MACHINERY.MULTIPLE_NAME_WORK_EQ',
    sref: 'machineries',
    icon: 'fa-screwdriver-wrench',
    module: 'machinery',
  },
  {
    label: 'MENU.SAFETY.TRAINING.TRAINING_MANAGEMENT',
    icon: 'fa-graduation-cap',
    module: 'TRAINING',
    subItems: [],
  },
  protectiveEquipment,
  { label: 'MEETING.MANAGEMENT', icon: 'fa-handshake', module: 'meeting' },
]

/**
 * The condition is set on a shallow copy, so the shared constants stay without it, while
 * `subItems` remain the same objects. Being last, it would replace a `visible` that an area had
 * itself.
 */
export const safety: MenuItem[] = [
  inOnePackage,
  ...asCartridges.map((item) => ({ ...item, visible: "user.menuStyle == 'Cartridge'" })),
  { label: 'RISK.MANAGEMENT', icon: 'fa-bolt', module: 'risk_management' },
  { label: 'SUSTAINABILITY.MENU', icon: 'fa-leaf', module: 'sustainability' },
]
