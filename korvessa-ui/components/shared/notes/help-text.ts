/** How members get at all the notes that they have made. */
export const DOWNLOAD_HELP =
  'Note: To download your notes, click export on the agenda page, then choose "Download Notes" from the dropdown menu.';
