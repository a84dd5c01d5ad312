/**
 * The elements of the component kit that sheets dress, by the class names that the kit gives them. A new version of
 * the kit may rename them; then this is the place.
 */
const kit = {
  // Each element that has the kit's colours. The kit sets some with two classes.
  themed: ".css-var-root.css-var-root",
  // With the list around it the selector outweighs the kit's own.
  notice: ".ant-notification .ant-notification-notice",
  noticeTitle: ".ant-notification-notice-title",
  noticeDescription: ".ant-notification-notice-description",
  noticeClose: ".ant-notification-notice-close",
  message: ".ant-message-notice",
  messageText: ".ant-message-notice-title",
  popover: ".ant-popover",
  popoverArrow: ".ant-popover-arrow",
  popoverBox: ".ant-popover-container",
  popoverContent: ".ant-popover-content",
  tabs: ".ant-tabs",
  cardTabs: ".ant-tabs-card",
  tabsBar: ".ant-tabs-nav",
  tabsList: ".ant-tabs-nav-list",
  tab: ".ant-tabs-tab",
  activeTab: ".ant-tabs-tab-active",
  tabText: ".ant-tabs-tab-btn",
  addTab: ".ant-tabs-nav-add",
  moreTabs: ".ant-tabs-nav-more",
  tabsMenu: ".ant-tabs-dropdown",
  tabsInk: ".ant-tabs-ink-bar",
  tabsBodyHolder: ".ant-tabs-body-holder",
  tabsBody: ".ant-tabs-body",
  tabPane: ".ant-tabs-content",
  activeTabPane: ".ant-tabs-content-active",
  input: ".ant-input",
  checkboxRow: ".ant-checkbox-wrapper",
  checkbox: ".ant-checkbox",
  checkedCheckbox: ".ant-checkbox-checked",
  disabledCheckbox: ".ant-checkbox-disabled",
  checkboxLabel: ".ant-checkbox-label",
  radioGroup: ".ant-radio-group",
  rate: ".ant-rate",
  select: ".ant-select",
  selectContent: ".ant-select-content",
  selectPlaceholder: ".ant-select-placeholder",
  selectArrow: ".ant-select-suffix",
  // The kit's own rule has a class less.
  openSelectValue: ".ant-select.ant-select.ant-select-open .ant-select-content-has-value",
  selectMenu: ".ant-select-dropdown",
  selectHint: ".ant-select-dropdown .ant-select-item-empty",
  selectItem: ".ant-select-selection-item",
  selectItemRemove: ".ant-select-selection-item-remove",
  pickerMenu: ".ant-picker-panel-container",
  pickerPanel: ".ant-picker-panel",
  pickerDateAndTime: ".ant-picker-datetime-panel",
  pickerTimes: ".ant-picker-time-panel .ant-picker-content",
  // The kit says it with five classes.
  finishedStepIcon: ".ant-steps.ant-steps .ant-steps-item.ant-steps-item-finish .ant-steps-item-icon",
  carouselSlide: ".slick-slide",
  carouselDots: ".slick-dots",
  carouselActive: ".slick-active",
  // With its frame the selector outweighs the kit's own.
  modal: ".ant-modal-wrap .ant-modal",
  modalBox: ".ant-modal-container",
  modalBody: ".ant-modal-body",
  modalHeader: ".ant-modal-header",
  modalAnswer: ".ant-modal-confirm-btns > button",
} as const;

export default kit;
