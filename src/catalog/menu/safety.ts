/*
 * Offers the safety areas in one of two layouts, chosen by the user's menuStyle: everything under
 * one entry, or each area as an entry of its own. The two layouts share the entries for audits and
 * protective equipment. Risk management and sustainability follow in either case, since they do
 * not look at the style.
 */
import type { MenuEntry } from './menuEntry'

/**
 * Nested under parents that accept either NCRSET or CHECKLIST, so it names AUDIT as its own
 * module.
 */
const audits: MenuEntry = {
  label: 'INSPECTION.AUDIT',
  sref: 'audit-reports',
  icon: 'fa-magnifying-glass-chart',
  module: 'AUDIT',
}

const protectiveEquipment: MenuEntry = { label: 'PPE_ITEM.TITLE', icon: 'fa-helmet-safety', module: 'PPE' }

/** All areas of safety under one entry. */
const inOnePackage: MenuEntry = {
  label: 'MENU.SAFETY.SAFETY',
  icon: 'fa-shield-halved',
  module: 'SAFETY',
  // An exact comparison: a menuStyle other than 'Package' or 'Cartridge' passes neither layout's
  // condition.
  visible: ({ user }) => user.menuStyle === 'Package',
  subItems: [
    { label: 'RISK_ASSESSMENT.NAME', icon: 'fa-traffic-light', module: 'RISK_ASSESSMENT' },
    { label: 'MENU.SAFETY.TRAINING.TRAINING', icon: 'fa-graduation-cap', module: 'TRAINING', subItems: [] },
    {
      label: 'INSPECTION.MENU_PARENT',
      icon: 'fa-clipboard-check',
      module: { anyOf: ['NCRSET', 'CHECKLIST'] },
      subItems: [audits],
    },
    protectiveEquipment,
  ],
}

/** Each area on its own. */
const asCartridges: MenuEntry[] = [
  {
    label: 'INSPECTION.OBSERVATION',
    icon: 'fa-clipboard-check',
    module: { anyOf: ['NCRSET', 'CHECKLIST'] },
    subItems: [audits],
  },
  {
    label: 'EMERGENCY_PLAN.EMERGENCY_MANAGEMENT',
    sref: 'emergencyPlans',
    params: ({ company }) => ({ companyId: company?._id }),
    testId: 'menu-item-emergencyPlans({companyId:export.company._id})',
    icon: 'fa-fire-extinguisher',
    module: 'EMERGENCY_PLAN',
    active: ({ state }) => state.includes('emergencyPlans.**'),
  },
  { label: 'INCIDENT.MANAGEMENT', icon: 'fa-user-injured', module: { anyOf: ['INCIDENT', 'NEARMISS'] } },
  {
    label: 'MACHINERY.MULTIPLE_NAME_WORK_EQ',
    sref: 'machineries',
    icon: 'fa-screwdriver-wrench',
    module: 'MACHINERY',
  },
  {
    label: 'MENU.SAFETY.TRAINING.TRAINING_MANAGEMENT',
    icon: 'fa-graduation-cap',
    module: 'TRAINING',
    subItems: [],
  },
  protectiveEquipment,
  { label: 'MEETING.MANAGEMENT', icon: 'fa-handshake', module: 'MEETING' },
]

/**
 * Of the ten entries, three pass the style condition for 'Package' and nine for 'Cartridge',
 * before modules are considered.
 */
export const safety: MenuEntry[] = [
  inOnePackage,
  ...asCartridges.map((item): MenuEntry => ({
    ...item,
    // Set after the spread, so it would replace a visible of the item's own; put such a condition
    // here instead. The map makes copies, which keeps protectiveEquipment free of the style check
    // inside inOnePackage.
    visible: ({ user }) => user.menuStyle === 'Cartridge',
  })),
  { label: 'RISK.MANAGEMENT', icon: 'fa-bolt', module: 'RISK_MANAGEMENT' },
  { label: 'SUSTAINABILITY.MENU', icon: 'fa-leaf', module: 'SUSTAINABILITY' },
]
