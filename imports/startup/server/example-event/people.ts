/*
 * Holds the cast of the example event, and the helpers that turn a person into a name and a
 * portrait address. Entries are built by person, which splits the full name, works out a rating
 * and lets the entry's own details win. The full name, put together again by nameOf, is how
 * sessions, votes and the portrait list refer to people, so a changed spelling has to be carried
 * over to them.
 */
import { file } from "imports/startup/server/example-event/widgets";
import { kebabCase } from "korvessa-vendor/lodash";

/** Somebody who takes part in the example event: name, job, and the exhibitor whose booth they staff. */
export type ExamplePerson = Readonly<{
  /**
   * The first word of the full name. Whatever follows goes into lastName, a middle name or a "van"
   * included.
   */
  firstName: string;
  lastName: string;
  title: string;
  /**
   * Says where somebody works and ties them to no booth: some work for an exhibitor and have no
   * staffs.
   */
  companyName: string;
  description?: string;
  /** The answers to what this event asks of its members. */
  yearsInCities?: number;
  isMentor?: boolean;
  /**
   * Holds HTML, as its field in own-fields.ts is of type RichText.
   */
  currentProject?: string;
  /**
   * Runs from 1 to 5 in half steps, which fits the rating field in own-fields.ts with its five
   * icons and half values.
   */
  harbourSkills?: number;
  links?: readonly string[];
  /**
   * Streets, Water, Housing and Energy are names of tracks as well; Mobility and Data are not.
   */
  tags?: readonly string[];
  /**
   * Spelled exactly as the name in EXHIBITORS of programme.ts. The type is a plain string, so a
   * misspelling still compiles.
   */
  staffs?: string;
  isHidden?: boolean;
}>;

/**
 * The rating comes from the length of the name, so it is the same on each run. The remainder lies
 * between 0 and 8, which keeps the result between 1 and 5: a name of 8 characters gives 1 + 8 / 2
 * = 5, one of 9 gives 1.
 */
const person = (
  name: string,
  title: string,
  companyName: string,
  more: Omit<ExamplePerson, "firstName" | "lastName" | "title" | "companyName"> = {},
): ExamplePerson => {
  // Splits at spaces and joins the rest with them again, so nameOf gives back the name as it was
  // written. A single word would leave lastName empty and put a space at the end of what nameOf
  // returns.
  const [firstName = "", ...rest] = name.split(" ");
  // Everybody has said how well they know harbours, from one anchor to five.
  const harbourSkills = 1 + (name.length % 9) / 2;
  // The details in more come last, so a harbourSkills given there replaces the computed one, as
  // the member's 3.5 does.
  return { firstName, lastName: rest.join(" "), title, companyName, harbourSkills, ...more };
};

/** Those who can sign in. */
export const MEMBER = person("Maya Lindqvist", "Urban planner", "City of Halvorsund", {
  description: "I redesign streets so that people want to stay in them. Ask me about benches.",
  yearsInCities: 11,
  isMentor: true,
  currentProject:
    "<p>Forty <strong>benches</strong> for the quay, each with a view and a back. Come and <em>sit</em> on the first one in the courtyard.</p>",
  harbourSkills: 3.5,
  links: ["https://example.com/benches"],
  tags: ["Streets"],
});

export const EXHIBITOR = person("Tomás Herrera", "Head of Partnerships", "Rainwell", {
  description: "We keep storm water out of cellars. Come and see the model at our booth.",
  tags: ["Water"],
  staffs: "Rainwell",
});

/**
 * Has no staffs and so no booth. The rating is the computed one: 13 characters leave 4, which
 * makes 3 anchors.
 */
export const ADMINISTRATOR = person("Grace Okonkwo", "Programme Director", "Harbour City Forum", {
  description: "I look after the programme. If a room is too warm, tell me.",
});

/** Stands at the same booth as the exhibitor. */
export const COLLEAGUE = person("Nora Benali", "Field Engineer", "Rainwell", {
  tags: ["Water"],
  staffs: "Rainwell",
});

/** Stands at another booth. */
export const COMPETITOR = person("Mei Chen", "Product Manager", "Curbside", {
  tags: ["Mobility"],
  staffs: "Curbside",
});

/**
 * Everybody but the member, the exhibitor and the administrator, who have to be added where the
 * whole cast is needed. The colleague and the competitor are in the list already, so adding them
 * again would double them. Near the end stand a very long name with twelve tags, an entry written
 * from right to left, and the two hidden people.
 */
export const OTHERS: readonly ExamplePerson[] = [
  person("Amara Diallo", "Mayor", "City of Port Selene", {
    yearsInCities: 22,
    isMentor: true,
    harbourSkills: 5,
    description: "Mayor for six years. We closed the quay to cars, and the shops did better than before.",
    tags: ["Streets"],
  }),
  person("Jonas Weber", "Transport Engineer", "Verkehrsbüro Weber", {
    description: "I plan bus lanes and measure what they do. Numbers before opinions.",
    tags: ["Mobility"],
  }),
  person("Priya Raman", "Hydrologist", "Delta Institute", {
    description: "Twenty years of rivers. My current work: parks that may flood.",
    tags: ["Water"],
  }),
  person("Lucía Fernández", "Architect", "Estudio Patio", {
    description: "Courtyards are the oldest air conditioning. I build new ones.",
    tags: ["Housing"],
  }),
  person("Kenji Mori", "Data Scientist", "Open Map Lab", {
    description: "I make maps of shade, noise and wheelchair ramps, and give them away.",
    tags: ["Data"],
    staffs: "Open Map Lab",
  }),
  person("Ingrid Solberg", "Housing Director", "Fjordbo Cooperative", {
    description: "Nine hundred flats owned by those who live in them.",
    tags: ["Housing"],
  }),
  person("Samuel Adeyemi", "Energy Manager", "Northquay Utilities", {
    description: "District heat from data centres and sewage. It smells better than it sounds.",
    tags: ["Energy"],
  }),
  person("Chloé Martin", "Landscape Architect", "Atelier Lisière", {
    description: "Trees first, paths second.",
    tags: ["Water", "Streets"],
  }),
  person("Ravi Menon", "Cycling Officer", "City of Eastbridge", { tags: ["Mobility"] }),
  person("Hannah Fischer", "School Principal", "Lindenschule", { tags: ["Streets"] }),
  person("Omar Haddad", "Civil Engineer", "Haddad & Sons", { tags: ["Water"] }),
  person("Sofia Rossi", "Journalist", "The Public Square"),
  person("Daniel Kowalski", "Fire Chief", "City of Port Selene"),
  COMPETITOR,
  person("Oliver Grant", "Sales Engineer", "Curbside", { tags: ["Mobility"], staffs: "Curbside" }),
  COLLEAGUE,
  person("Erik Johansson", "Founder", "Lumen & Leaf", { tags: ["Energy"], staffs: "Lumen & Leaf" }),
  person("Fatima Zahra", "Lighting Designer", "Lumen & Leaf", { tags: ["Energy"], staffs: "Lumen & Leaf" }),
  person("Ben Carter", "Timber Engineer", "Stack Timber", { tags: ["Housing"], staffs: "Stack Timber" }),
  person("Yuki Tanaka", "Project Lead", "Stack Timber", { tags: ["Housing"], staffs: "Stack Timber" }),
  person("Aisha Khan", "Accessibility Consultant", "Ramp & Rail", {
    tags: ["Streets"],
    staffs: "Ramp & Rail",
  }),
  person("Pedro Almeida", "Port Director", "Port of Selene"),
  person("Emily Clarke", "Librarian", "Eastbridge Library", { tags: ["Data"] }),
  person("Viktor Novak", "Tram Driver", "Eastbridge Transit", { tags: ["Mobility"] }),
  person("Zoe Papadakis", "Marine Biologist", "Delta Institute", {
    tags: ["Water"],
    staffs: "Delta Institute",
  }),
  person("Marcus Bell", "Housing Lawyer", "Bell Chambers", { tags: ["Housing"] }),
  person("Leila Farahani", "Street Artist", "Self-employed", { tags: ["Streets"] }),
  person("Anton Petrov", "Network Engineer", "Northquay Utilities", {
    tags: ["Energy"],
    staffs: "Northquay Utilities",
  }),
  person("Isabel Moreau", "Economist", "Institute for Small Towns", { tags: ["Data"] }),
  person("Kwame Mensah", "Market Manager", "Harbour Market", { staffs: "Harbour Market" }),
  person("Julia Schmidt", "Student", "Halvorsund University", { tags: ["Housing"] }),
  person("Luca Bianchi", "Bicycle Mechanic", "Spoke & Sons", { tags: ["Mobility"], staffs: "Spoke & Sons" }),
  person("Noor van Dijk", "Water Board Member", "Waterschap Zuid", { tags: ["Water"] }),
  person("Patrick O’Neill", "Bridge Inspector", "City of Eastbridge"),
  person("Rosa Jiménez", "Community Organiser", "Barrio Norte", { tags: ["Housing"] }),
  person("Theo Laurent", "Sound Engineer", "Quiet Streets", { tags: ["Data"], staffs: "Quiet Streets" }),
  person("Wanjiru Kamau", "Solar Installer", "Sunward", { tags: ["Energy"], staffs: "Sunward" }),
  person(
    "Maximiliana Guadalupe Villanueva-Etxeberria",
    "Deputy Head of Coastal Planning and Public Works",
    "Ministry for Regional Development, Housing and the Built Environment",
    {
      description: "Twelve subjects, one desk. Ask me which of them talk to each other.",
      tags: [
        ...["Streets", "Mobility", "Water", "Housing", "Data", "Energy"],
        ...["Schools", "Markets", "Trees", "Harbours", "Noise", "Public transport"],
      ],
    },
  ),
  person("ليلى الحداد", "مهندسة معمارية", "بلدية طنجة", {
    description: "أرمّم البيوت القديمة قرب الميناء، وأزرع الظل في ساحاتها.",
    tags: ["Housing"],
  }),
  person("Adam Levy", "Investor", "Brickworks Capital", { isHidden: true }),
  person("Ellen Strand", "Deputy Minister", "Ministry of Housing", { isHidden: true }),
];

/**
 * Undoes the split made by person. Compare people by this result and not by parts of it, since the
 * other files spell names in full.
 */
export const nameOf = ({ firstName, lastName }: ExamplePerson): string => `${firstName} ${lastName}`;

/** The initials of these stand for them. */
const WITHOUT_PORTRAIT: readonly string[] = [
  "Maya Lindqvist",
  "Hannah Fischer",
  "Viktor Novak",
  "Anton Petrov",
  "Patrick O’Neill",
  "Maximiliana Guadalupe Villanueva-Etxeberria",
  "ليلى الحداد",
  "Adam Levy",
  "Ellen Strand",
];

/**
 * Gives undefined for those in the list above, and otherwise a path made from the name: kebabCase
 * lowers the letters, turns é into e and a space into a hyphen. The list is compared character by
 * character, so accents and the curly apostrophe have to match.
 */
export const portraitOf = (person: ExamplePerson): string | undefined =>
  WITHOUT_PORTRAIT.includes(nameOf(person)) ? undefined : file(`people/${kebabCase(nameOf(person))}.svg`);
