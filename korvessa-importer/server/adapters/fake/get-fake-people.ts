/*
 * Makes up people whose names fit their country, while the other details come from the shared
 * English generator. The draws follow from the seed set for each record, so their order is part of
 * the result: adding or moving one changes the values after it.
 */
import { IMAGES_S3_THEMES_HOST } from "korvessa-utilities/constants/images";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { allFakers } from "korvessa-vendor/faker";
import { deburr, range } from "korvessa-vendor/lodash";
import { faker, madeUp } from "./made-up";

/**
 * The first of each pair must be a key of `allFakers`. A country listed twice, such as Canada, is
 * drawn twice as often.
 */
const COUNTRIES = [
  ["az", "Azerbaijan"],
  ["cs_CZ", "Czech"],
  ["de", "Germany"],
  ["de_AT", "Austria"],
  ["de_CH", "Switzerland"],
  ["en", "USA"],
  ["en_AU", "Australia"],
  ["en_CA", "Canada"],
  ["en_GB", "United Kingdom"],
  ["en_IE", "Ireland"],
  ["en_US", "USA"],
  ["es", "Spain"],
  ["es_MX", "Mexico"],
  ["fr", "France"],
  ["fr_CA", "Canada"],
  ["id_ID", "Indonesia"],
  ["it", "Italy"],
  ["nb_NO", "Norway"],
  ["nl", "Netherlands"],
  ["pl", "Poland"],
  ["pt_BR", "Brazil"],
  ["sk", "Slovakia"],
  ["sv", "Sweden"],
  ["vi", "Vietnam"],
] as const;

/**
 * The end of `range` is exclusive, so each theme has faces 1 to 9, 36 photos in all.
 */
const PHOTOS = ["greencon", "bluerock", "bigbusiness", "futuretech"].flatMap((theme) =>
  range(1, 10).map((face) => `${IMAGES_S3_THEMES_HOST}${theme}/face${face}.jpg`),
);

/** Nobody can receive mail there, unless the deployment names a domain of its own. */
const MAIL_DOMAIN = serviceAddress("testMailDomain", "example.com");

/**
 * "Jörg" becomes "Jorg" and "O'Brien" becomes "OBrien"; what is still not a plain letter is
 * dropped.
 */
const letters = (name: string): string => deburr(name).replace(/[^a-z]/gi, "");

export const getFakePeople = madeUp("peopleAmount", () => () => {
  const [language, country] = faker.helpers.arrayElement(COUNTRIES);
  const native = allFakers[language];
  // Names come from a generator with a state of its own, so it takes its seed from the shared one.
  // Otherwise equal seeds would not give equal names.
  native.seed(faker.number.int());
  const [firstName, lastName] = [native.person.firstName(), native.person.lastName()];
  return {
    id: faker.string.uuid(),
    firstName,
    lastName,
    country: `${country},`,
    organization: faker.company.name(),
    title: faker.person.jobTitle(),
    description: faker.lorem.paragraph(),
    photo: faker.helpers.arrayElement(PHOTOS),
    phone: faker.phone.number(),
    email: `${letters(firstName)}.${faker.lorem.word()}${letters(lastName)}@${MAIL_DOMAIN}`,
    favoriteColor: `${faker.color.human()},`,
  };
});
