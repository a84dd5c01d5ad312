import { md5 } from "korvessa-vendor/js-md5";

/** By this others know an address without being told it. */
export const hashEmail = (address: string): string => md5(address.trim().toLowerCase());
