import sampleable from "korvessa-collections/obj-factories/helpers/sampleable";
import DefaultPage from "korvessa-collections/obj-factories/pages/defaults/page";
import { defineFactory } from "korvessa-utilities/common/factories";
import { loremWords } from "korvessa-utilities/fake-data/lorem";

/** What the templates of default pages begin with. */
export const Page = defineFactory(sampleable, DefaultPage).attr("name", () => loremWords().slice(0, 20));
