import lorem from "korvessa-utilities/fake-data/lorem";
import { createFaker } from "korvessa-utilities/lib/tagged-values";

/** Plausible values for samples. */
const faker = createFaker(lorem);

export default faker;
