/** The file service, and the streams of the videos that it keeps. All but the types is for the server only. */
export {
  createAutoplayStream,
  removeAutoplayStream,
  rescheduleAutoplayStream,
} from "korvessa-utilities/lib/files/autoplay";
export { requestFilestackApi } from "korvessa-utilities/lib/files/request";
export { storeImageOnFilestack } from "korvessa-utilities/lib/files/store-image";
export {
  getTranscodedAutoplayUrl,
  runTranscodeWorkflows,
  updateWorkflowStatus,
} from "korvessa-utilities/lib/files/transcoding";
