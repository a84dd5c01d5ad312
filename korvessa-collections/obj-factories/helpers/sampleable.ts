import { defineFactory } from "korvessa-utilities/common/factories";

/** Made up, for a community to look at before it has something of its own. */
const sampleable = defineFactory().attr("isSample", true);

export default sampleable;
