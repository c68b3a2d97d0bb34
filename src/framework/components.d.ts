/* oxlint-disable typescript/consistent-type-imports -- the build reads names and paths from these lines */
import 'vue'

/**
 * Components that the screens of features use without an import. The build adds the import to each file that
 * uses one (`scripts/vite-components.ts`), so a page loads only those that it shows.
 */
declare module 'vue' {
  // Merges with Vue's own interface, so templates are type-checked against the real props of each
  // component. The `typeof import` is only a type and loads nothing by itself. Each key is the tag
  // name and matches the base name of its file, so renaming or moving a component means changing
  // its line here too.
  interface GlobalComponents {
    ActionButton: typeof import('@/framework/records/buttons/ActionButton.vue').default
    CallToAction: typeof import('@/framework/states/CallToAction.vue').default
    ChildList: typeof import('@/framework/records/children/ChildList.vue').default
    CreatedByField: typeof import('@/framework/records/page/CreatedByField.vue').default
    /**
     * The table itself, from the table folder; RecordTable below comes from the lists folder.
     */
    DataTable: typeof import('@/framework/table/DataTable.vue').default
    DescriptionField: typeof import('@/framework/fields/DescriptionField.vue').default
    DocumentsSection: typeof import('@/framework/documents/DocumentsSection.vue').default
    EntityGenericButtons: typeof import('@/framework/records/buttons/EntityGenericButtons.vue').default
    FieldGroup: typeof import('@/framework/fields/FieldGroup.vue').default
    HistoryOwnerHistory: typeof import('@/framework/records/page/HistoryOwnerHistory.vue').default
    /**
     * Differs only in case from the DOM's global type HTMLFormElement, so check the spelling when
     * using either.
     */
    HtmlFormElement: typeof import('@/framework/fields/HtmlFormElement.vue').default
    ImportPage: typeof import('@/framework/imports/ImportPage.vue').default
    ListPage: typeof import('@/framework/lists/ListPage.vue').default
    /**
     * This one and PermissionShow come from the core folder, not from framework, as do ReadFailure
     * and ReadState.
     */
    ModuleShow: typeof import('@/core/session/access/ModuleShow.vue').default
    PermissionShow: typeof import('@/core/session/access/PermissionShow.vue').default
    PhotoCarousel: typeof import('@/framework/documents/PhotoCarousel.vue').default
    PrintOrSendButton: typeof import('@/framework/documents/print/PrintOrSendButton.vue').default
    ProtectedImage: typeof import('@/framework/documents/ProtectedImage.vue').default
    ReadFailure: typeof import('@/core/read/ReadFailure.vue').default
    ReadState: typeof import('@/core/read/ReadState.vue').default
    RecordPage: typeof import('@/framework/records/page/RecordPage.vue').default
    RecordSection: typeof import('@/framework/records/page/RecordSection.vue').default
    /**
     * Modules supply further list screens for it through `tables` in defineModule, keyed by class.
     */
    RecordTable: typeof import('@/framework/lists/RecordTable.vue').default
    RelatedEntityList: typeof import('@/framework/related/RelatedEntityList.vue').default
    SectionPlace: typeof import('@/framework/sections/SectionPlace.vue').default
    StateButtons: typeof import('@/framework/records/buttons/StateButtons.vue').default
    /**
     * Like CreatedByField and UniqueNameField, this field belongs to the record page and is not in
     * the general fields folder.
     */
    TagsField: typeof import('@/framework/records/page/TagsField.vue').default
    TulanRenderer: typeof import('@/framework/renderers/TulanRenderer.vue').default
    UiSref: typeof import('@/framework/router/UiSref.vue').default
    UniqueNameField: typeof import('@/framework/records/page/UniqueNameField.vue').default
    UsageTiles: typeof import('@/framework/related/UsageTiles.vue').default
    WizardFrame: typeof import('@/framework/wizard/WizardFrame.vue').default
  }
}
