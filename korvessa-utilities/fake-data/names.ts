/*
 * Draws names of people, job titles and letters after a name from fixed lists. Other sample
 * modules build on it: company, street and domain names use `lastName`, while email addresses and
 * user names use first and last names. A change to the lists therefore reaches those samples and
 * their tests too.
 */
import { listOf } from "korvessa-utilities/fake-data/list";
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { random, sample } from "korvessa-vendor/lodash";

/**
 * `listOf` trims each entry, so the line breaks and indents vanish, but every line except the last
 * needs its comma at the end. A last name must be one word of plain letters, with an apostrophe at
 * most, for the street and domain tests to hold.
 */
const LAST_NAMES = listOf(
  `Abbott, Adeyemi, Almeida, Andersson, Baker, Banerjee, Becker, Bellamy, Berg, Castillo, Chen, Costa, Dawson,
  Delgado, Dubois, Eriksen, Farouk, Fischer, Fitzgerald, Fontaine, Garcia, Greene, Haddad, Hansen, Hughes, Ivanov,
  Jansen, Kaur, Keller, Kim, Kowalski, Lambert, Larsen, Lopez, Marino, Mbeki, Meyer, Moreau, Murphy, Nakamura,
  Nguyen, Novak, O'Brien, O'Connor, Okafor, Olsen, Park, Patel, Pereira, Quinn, Ramos, Reyes, Rossi, Sato, Schmidt,
  Silva, Singh, Tanaka, Torres, Usman, Vargas, Walsh, Weber, Whitfield, Yilmaz, Young, Zhang, Zimmermann`,
);

const MALE_NAMES = listOf(
  `Adam, Ahmed, Alejandro, Arthur, Ben, Carlos, Daniel, David, Diego, Emeka, Erik, Felix, Gabriel, Hassan, Henry,
  Hiroshi, Hugo, Isaac, Ivan, Jack, James, Jonas, Kofi, Leo, Lucas, Luis, Marco, Mateo, Max, Nikhil, Noah, Oliver,
  Omar, Oscar, Pablo, Peter, Rafael, Ravi, Samuel, Simon, Stefan, Thomas, Victor, Wei, William, Yusuf`,
);

const FEMALE_NAMES = listOf(
  `Aisha, Alice, Amara, Ana, Anna, Beatriz, Camila, Clara, Daniela, Diana, Elena, Emily, Emma, Fatima, Freya, Grace,
  Hannah, Ines, Isabel, Jana, Julia, Kavya, Laura, Leila, Lin, Lucia, Maria, Marie, Maya, Mei, Nadia, Nina, Nora,
  Olivia, Priya, Rosa, Ruth, Sara, Sofia, Sophie, Tessa, Valentina, Yuki, Zoe`,
);

/**
 * `credentials` draws from here unless it leaves the letters out. `Math.random()` stays below 1,
 * so a `blankRate` of 1 always gives an empty text and 0 never does.
 */
const CREDENTIALS = listOf("CPA, DDS, DO, Esq., FAIA, JD, LEED AP, MBA, MD, MPH, MSc, PE, PhD, PMP, RN");
const DESCRIPTORS = listOf(
  "Lead, Senior, Direct, Corporate, Regional, National, Global, Principal, Associate",
);
const LEVELS = listOf(
  "Program, Brand, Research, Marketing, Security, Operations, Quality, Accounts, Data, Product",
);
const JOBS = listOf(
  "Manager, Engineer, Director, Analyst, Coordinator, Consultant, Strategist, Architect, Specialist, Planner",
);

export const lastName = (): string => sample(LAST_NAMES) ?? "";
export const firstNameMale = (): string => sample(MALE_NAMES) ?? "";
export const firstNameFemale = (): string => sample(FEMALE_NAMES) ?? "";
/**
 * The coin is tossed before a name is drawn, so men's and women's names are equally likely
 * whatever the lengths of the lists.
 */
export const firstName = (): string => (random(0, 1) === 0 ? firstNameMale() : firstNameFemale());

/**
 * One word from each list in this order, such as "Senior Brand Manager".
 */
export const jobTitle = (): string => [DESCRIPTORS, LEVELS, JOBS].map((words) => sample(words)).join(" ");

/** Letters after a name. As often as `blankRate` says there are none. */
export const credentials = ({ blankRate = 0.5 }: Readonly<{ blankRate?: number }> = {}): string =>
  Math.random() < blankRate ? "" : (sample(CREDENTIALS) ?? "");

type Tag = "person" | "lastName" | "firstName" | "male" | "female" | "jobTitle" | "credentials";

/** What people are called. */
const names: readonly TaggedValue<Tag, string>[] = [
  { tags: ["person", "credentials"], value: credentials },
  { tags: ["person", "lastName"], value: lastName },
  { tags: ["person", "firstName", "male"], value: firstNameMale },
  { tags: ["person", "firstName", "female"], value: firstNameFemale },
  { tags: ["person", "jobTitle"], value: jobTitle },
];

export default names;
