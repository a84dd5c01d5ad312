/*
 * Gathers the tagged values of the sibling modules into one list and makes a single faker of them.
 */
import companies from "korvessa-utilities/fake-data/companies";
import dates from "korvessa-utilities/fake-data/dates";
import internet from "korvessa-utilities/fake-data/internet";
import lorem from "korvessa-utilities/fake-data/lorem";
import names from "korvessa-utilities/fake-data/names";
import places, { locations } from "korvessa-utilities/fake-data/places";
import { createFaker } from "korvessa-utilities/lib/tagged-values";

/**
 * `Tag` is derived from this list, so a module's tags are known to the faker's type once its
 * values are spread in here.
 */
const all = [...places, ...companies, ...dates, ...internet, ...locations, ...lorem, ...names];

type Tag = (typeof all)[number]["tags"][number];

/** Plausible values for samples: `faker.person.firstName.female()`. Who needs one kind alone imports its module. */
const faker = createFaker<Tag, unknown>(all);

export default faker;
