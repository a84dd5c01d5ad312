/** In milliseconds: the service wants to be left alone so long between two calls. */
export const BOUNDARY_IN_MS = 220;

export const EVENT_KEY_FIELD = "evt_key";
export const EVENT_PRODUCT_CODE_FIELD = "prd_code";
export const EVENT_PRODUCT_NAME_FIELD = "prd_name";
export const EVENT_PRODUCT_CODES_FIELD = "prd_codes";
export const CUSTOMER_KEY_FIELD = "cst_key";

export const CUSTOMER_FIELDS = [
  CUSTOMER_KEY_FIELD,
  EVENT_KEY_FIELD,
  "prd_type",
  EVENT_PRODUCT_CODE_FIELD,
  EVENT_PRODUCT_CODES_FIELD,
  EVENT_PRODUCT_NAME_FIELD,
  "eml_address",
  "CustomerType",
  "MemberFlag",
  "reg_badge_title",
  "reg_badge_city",
  "reg_badge_state",
  "reg_badge_country",
];

export const REGISTRANT_FIELDS = [
  "reg_id",
  "reg_key",
  "cst_id",
  CUSTOMER_KEY_FIELD,
  "ind_first_name",
  "ind_last_name",
  "cst_org_name_dn",
  "reg_add_date",
  "reg_custom_flag_01",
  "reg_custom_flag_02",
  "reg_custom_string_01",
  "reg_custom_string_02",
  "reg_custom_string_03",
  "reg_custom_string_04",
  "reg_custom_string_05",
  "reg_custom_text_01",
  "reg_custom_text_02",
  "reg_custom_text_03",
  "reg_custom_text_04",
  "reg_custom_text_05",
  "reg_custom_text_06",
];
