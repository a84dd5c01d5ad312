/** A session of the example event. Speakers are named as in the list of people. */
export type ExampleSession = Readonly<{
  /**
   * Counts from zero, so 2 is the third and last day. The type asks for it even where startsIn
   * sets the time; the two sessions of that kind carry 0.
   */
  day: 0 | 1 | 2;
  /** Local time, as on the event's clocks. */
  startsAt?: string;
  /** In place of day and time: so many minutes after the event was written, to see how a session begins. */
  startsIn?: number;
  /**
   * Counts from the start, whichever way that is given: 90 minutes from "15:00" end at 16:30, and
   * 240 minutes with startsIn -20 end 220 minutes after the event was written.
   */
  minutes: number;
  /**
   * Works as a key, so it has to be unique in the list: partOf refers to it, and messages.ts and
   * polls.ts find the stored meeting by it. Names that are used in more than one place are
   * constants for that reason.
   */
  name: string;
  /**
   * Either plain text or HTML. Most entries are a bare sentence or two, while the film and the
   * premiere bring their own paragraphs, so whoever reads this has to cope with both.
   */
  description: string;
  /**
   * The name of one of ROOMS, though the type is any string and a misspelling compiles. A room can
   * be taken twice at once: the short talks sit in the Great Hall within the hour of the session
   * they belong to.
   */
  room: string;
  /**
   * The name of one of TRACKS. Left out for what belongs to no single subject, such as the
   * opening, the lunches, the boat trip and the short talks.
   */
  track?: string;
  /**
   * Full names as nameOf gives them, accents included. The exhibitor and the administrator speak
   * too and are not in OTHERS, so a search in that list alone would miss them.
   */
  speakers?: readonly string[];
  /**
   * The limit of the session, not of the room: a workshop for 12 meets in the Lantern Room, which
   * holds 24. No session here sets more than its room can take. Without it the entry states no
   * limit, even if the room has one.
   */
  capacity?: number;
  /**
   * Goes together with a capacity. The two workshops show both sides of the limit: one has 11
   * joined for 12 places, so one is left, and the other has 13 for 10, three more than fit.
   */
  hasWaitList?: boolean;
  /** How many others have joined already. */
  joined?: number;
  /** The first of those who sign in has it on their agenda. */
  isPlanned?: boolean;
  /** Videos that the session's own player shows, and other files, by their names and addresses. */
  videos?: Readonly<Record<string, string>>;
  /**
   * The name is the key of the record, so two files of one session cannot share it. The film has a
   * PDF and a sound file here, which the player for videos does not get.
   */
  files?: Readonly<Record<string, string>>;
  /** The videos stay closed until the session starts. */
  isPremiere?: boolean;
  /**
   * The name of one of EXHIBITORS, as a plain string that the compiler does not compare with that
   * list. It is independent of the speakers, even where one of them comes from the same company.
   */
  sponsor?: string;
  /** The name of the session, further up in the list, of which it is one part. */
  partOf?: string;
}>;

/**
 * Sessions point here by name, so a renamed room has to be renamed in SESSIONS and PARTS as well.
 * Lowering a capacity calls for a look at the sessions in that room: the Boathouse has several
 * that use its 60 places in full.
 */
export const ROOMS = [
  { name: "Great Hall", capacity: 400 },
  { name: "Boathouse", capacity: 60 },
  { name: "Lantern Room", capacity: 24 },
  { name: "Courtyard", capacity: 150 },
] as const;

/**
 * The colour belongs to the track and is not repeated in the sessions, which carry the name only.
 * A session without a track therefore has no colour from this list.
 */
export const TRACKS = [
  { name: "Streets", color: "#b4451f" },
  { name: "Water", color: "#0b6e99" },
  { name: "Housing", color: "#6b4fa0" },
  { name: "Energy", color: "#8a6100" },
] as const;

/**
 * The names are what staffs in people.ts and sponsor in the sessions refer to. Booth numbers are
 * written by hand in the order of the list, 1 to 12, so an exhibitor put in between means
 * renumbering those after it. The optional foundedIn and brochures carry the names of the two
 * fields that own-fields.ts adds to organisations; most entries lack them, and a reader has to
 * allow for that.
 */
export const EXHIBITORS = [
  {
    name: "Rainwell",
    type: "Sponsor",
    description: "Storm water systems for old towns.",
    booth: "Booth 1",
    foundedIn: 1987,
    brochures: ["https://example.com/rainwell"],
  },
  {
    name: "Curbside",
    type: "Exhibitor",
    description: "Live data about every kerb.",
    booth: "Booth 2",
    foundedIn: 2016,
  },
  {
    name: "Lumen & Leaf",
    type: "Exhibitor",
    description: "Street lights that let trees sleep.",
    booth: "Booth 3",
  },
  {
    name: "Stack Timber",
    type: "Exhibitor",
    description: "Wooden floors for extra storeys.",
    booth: "Booth 4",
  },
  {
    name: "Northquay Utilities",
    type: "Sponsor",
    description: "District heat from data centres and sewage.",
    booth: "Booth 5",
    foundedIn: 1921,
  },
  {
    name: "Open Map Lab",
    type: "Exhibitor",
    description: "Free maps of shade, noise and ramps.",
    booth: "Booth 6",
  },
  {
    name: "Ramp & Rail",
    type: "Exhibitor",
    description: "Ways in for everybody, also on steep streets.",
    booth: "Booth 7",
  },
  {
    name: "Quiet Streets",
    type: "Exhibitor",
    description: "Microphones that find out what is too loud.",
    booth: "Booth 8",
  },
  {
    name: "Sunward",
    type: "Exhibitor",
    description: "Solar roofs that many households share.",
    booth: "Booth 9",
    foundedIn: 2012,
  },
  {
    name: "Spoke & Sons",
    type: "Exhibitor",
    description: "Repair stands for bicycles, one on every corner.",
    booth: "Booth 10",
  },
  {
    name: "Delta Institute",
    type: "Exhibitor",
    description: "Research on rivers, and on parks that may flood.",
    booth: "Booth 11",
    foundedIn: 1958,
  },
  {
    name: "Harbour Market",
    type: "Exhibitor",
    description: "Stalls that fold away before the evening.",
    booth: "Booth 12",
  },
] as const;

/**
 * One film serves three videos: both parts of the film session and the premiere. Part two adds
 * "?2", which gives it an address of its own while the path stays the same.
 */
const HARBOUR_FILM = "/example-event/harbour.webm";

/**
 * Ties the short talks to their session: it is the name of the one and the partOf of the others,
 * so both change together. The talks take 6 minutes each from 14:00, with the minutes padded to
 * two digits: index 1 gives "14:06" and index 9 "14:54", which ends at 15:00 with the session's 60
 * minutes. Ten talks fill the hour; an eleventh would get "14:60", which is no time.
 */
const IDEAS = "Ten ideas in an hour";

/** The short talks of one session, one after the other. */
const PARTS = (
  [
    ["A bench that remembers", "It counts who sits down, and where the next one should stand.", "Kenji Mori"],
    ["The lending library for ladders", "Forty tools, one key, no queue.", "Marcus Bell"],
    ["Bins that ask for less", "What happened when a street halved their number.", "Jonas Weber"],
    ["Rain barrels on balconies", "How much water a house can hold.", "Priya Raman"],
    ["The night bus for nurses", "Three stops, drawn by those who ride it.", "Amara Diallo"],
    ["Moss on tram tracks", "Cooler, quieter, and the bees like it.", "Chloé Martin"],
    ["A lift for six houses", "Shared by contract, paid by floor.", "Ingrid Solberg"],
    ["Warm water from the bakery", "The swimming pool next door says thank you.", "Samuel Adeyemi"],
    ["Street names for everybody", "Who is on the signs, and who is not.", "Lucía Fernández"],
    ["Dark corners, kept dark", "A map of places that need no light.", "Fatima Zahra"],
  ] as const
).map(([name, description, speaker], index): ExampleSession => ({
  day: 2,
  startsAt: `14:${String(6 * index).padStart(2, "0")}`,
  minutes: 6,
  name,
  description,
  room: "Great Hall",
  speakers: [speaker],
  partOf: IDEAS,
}));

/** It is on when the event has been written. */
export const LIVE_SESSION = "Film: an evening by the harbour";

/** The event's longest discussion follows it. */
export const OPENING_SESSION = "Opening: a city is a conversation";

/**
 * The order matters in one respect: a session has to stand before its parts, which is why PARTS
 * comes last, after the session called IDEAS. It is not the order of time, as the two sessions
 * with startsIn stand between the second day and the third. If the event is written at 10:00, the
 * film runs from 09:40 to 13:40 and the premiere from 10:15 to 12:15, whatever else is on in their
 * rooms. The three planned sessions do not overlap: 09:00 on day 1, then 09:00 and 10:30 on day 2.
 */
export const SESSIONS: readonly ExampleSession[] = [
  {
    day: 0,
    startsAt: "09:00",
    minutes: 45,
    name: OPENING_SESSION,
    description: "What happens when a mayor asks first and builds later. With time for questions.",
    room: "Great Hall",
    speakers: ["Amara Diallo", "Grace Okonkwo"],
    joined: 24,
  },
  {
    day: 0,
    startsAt: "10:15",
    minutes: 60,
    name: "Ten squares without cars",
    description: "Ten towns, ten squares, five years of counting people, sales and noise.",
    room: "Great Hall",
    track: "Streets",
    speakers: ["Jonas Weber"],
    joined: 15,
  },
  {
    day: 0,
    startsAt: "10:15",
    minutes: 60,
    name: "Parks that may flood",
    description: "How a football pitch becomes a lake for two days a year, and who mows it afterwards.",
    room: "Boathouse",
    track: "Water",
    speakers: ["Priya Raman", "Chloé Martin"],
    capacity: 60,
    joined: 11,
  },
  {
    day: 0,
    startsAt: "12:00",
    minutes: 75,
    name: "Lunch in the courtyard",
    description: "Soup, bread and long tables. Sit next to somebody whom you don’t know.",
    room: "Courtyard",
  },
  {
    day: 0,
    startsAt: "13:30",
    minutes: 60,
    name: "Courtyards as cooling machines",
    description: "Measurements from forty old courtyards, and three new ones that copy them.",
    room: "Boathouse",
    track: "Housing",
    speakers: ["Lucía Fernández"],
    capacity: 60,
    joined: 9,
  },
  {
    day: 0,
    startsAt: "13:30",
    minutes: 60,
    name: "Heat from the sewer",
    description: "A district heating network that runs on what nobody wants.",
    room: "Lantern Room",
    track: "Energy",
    speakers: ["Samuel Adeyemi"],
    capacity: 24,
    joined: 8,
  },
  {
    day: 0,
    startsAt: "15:00",
    minutes: 90,
    name: "Walk: the quay after the cars",
    description: "We meet at the main door and walk two kilometres. The path has no steps.",
    room: "Courtyard",
    track: "Streets",
    speakers: ["Amara Diallo"],
    capacity: 40,
    joined: 14,
  },
  {
    day: 1,
    startsAt: "09:00",
    minutes: 60,
    name: "Who owns the flat? Cooperatives that work",
    description: "Rules, money and quarrels from thirty years of shared houses.",
    room: "Great Hall",
    track: "Housing",
    speakers: ["Ingrid Solberg", "Marcus Bell"],
    joined: 12,
    isPlanned: true,
  },
  {
    day: 1,
    startsAt: "10:30",
    minutes: 90,
    name: "Workshop: map the shade of your street",
    description: "Bring a laptop. At the end you have a map that your town can use.",
    room: "Lantern Room",
    track: "Streets",
    speakers: ["Kenji Mori"],
    capacity: 12,
    hasWaitList: true,
    joined: 11,
  },
  {
    day: 1,
    startsAt: "10:30",
    minutes: 90,
    name: "Workshop: build a rain garden",
    description: "Boots are there in all sizes. We dig, plant and pour water on it.",
    room: "Courtyard",
    track: "Water",
    speakers: ["Chloé Martin"],
    capacity: 10,
    hasWaitList: true,
    joined: 13,
  },
  {
    day: 1,
    startsAt: "12:30",
    minutes: 60,
    name: "Lunch with the exhibitors",
    description: "Four booths, four small dishes.",
    room: "Courtyard",
  },
  {
    day: 1,
    startsAt: "14:00",
    minutes: 60,
    name: "A street light for bats and people",
    description: "Less light in the right place. A demonstration in a dark room.",
    room: "Boathouse",
    track: "Energy",
    speakers: ["Fatima Zahra"],
    capacity: 60,
    joined: 7,
  },
  {
    day: 1,
    startsAt: "15:30",
    minutes: 45,
    name: "Closing: what we do on Monday",
    description: "One promise from each table, read aloud.",
    room: "Great Hall",
    speakers: [
      "Grace Okonkwo",
      "Amara Diallo",
      "Jonas Weber",
      "Priya Raman",
      "Lucía Fernández",
      "Kenji Mori",
      "Ingrid Solberg",
      "Maximiliana Guadalupe Villanueva-Etxeberria",
    ],
    joined: 20,
  },
  {
    day: 0,
    startsIn: -20,
    minutes: 240,
    name: LIVE_SESSION,
    description:
      "<p>A short film about the quay that <strong>forty neighbours</strong> have planned themselves. It runs all the time: come and go as you like.</p><p>In the second part they tell what they would do differently:</p><ul class='unordered-list-node'><li class='list-item-node'>ask the children first,</li><li class='list-item-node'>draw less and build a model,</li><li class='list-item-node'>keep the cranes.</li></ul>",
    room: "Boathouse",
    track: "Water",
    speakers: ["Tomás Herrera", "Grace Okonkwo"],
    joined: 18,
    videos: { "Part one: the plan": HARBOUR_FILM, "Part two: what we learned": `${HARBOUR_FILM}?2` },
    files: {
      "The quay, before and after": "/example-event/quay.pdf",
      "The bell that ends the breaks": "/example-event/bells.wav",
    },
    sponsor: "Rainwell",
  },
  {
    day: 0,
    startsIn: 15,
    minutes: 120,
    name: "Premiere: the floating garden",
    description: "<p>The first showing, for all at the same time. The film begins here by itself.</p>",
    room: "Great Hall",
    track: "Housing",
    speakers: ["Amara Diallo"],
    joined: 12,
    videos: { "The floating garden": HARBOUR_FILM },
    isPremiere: true,
  },
  {
    day: 2,
    startsAt: "09:00",
    minutes: 60,
    name: "Breakfast at the lock",
    description: "Coffee, rolls and the lock keeper’s stories. The barge passes at half past nine.",
    room: "Courtyard",
    joined: 10,
    isPlanned: true,
  },
  {
    day: 2,
    startsAt: "10:30",
    minutes: 60,
    name: "Streets that clean the rain",
    description: "Planted kerbs, four winters later: what grew, what died, and what the river says.",
    room: "Great Hall",
    track: "Water",
    speakers: ["Priya Raman"],
    joined: 13,
    isPlanned: true,
  },
  {
    day: 2,
    startsAt: "10:30",
    minutes: 60,
    name: "Storeys on top: building where houses stand",
    description: "Two more floors of timber, while the people below stay at home.",
    room: "Boathouse",
    track: "Housing",
    speakers: ["Ingrid Solberg"],
    capacity: 60,
    joined: 9,
  },
  {
    day: 2,
    startsAt: "12:00",
    minutes: 90,
    name: "Boat trip: the city from the water",
    description: "The electric ferry takes us round the old docks. It has a roof.",
    room: "Courtyard",
    capacity: 40,
    joined: 16,
  },
  {
    day: 2,
    startsAt: "14:00",
    minutes: 60,
    name: IDEAS,
    description:
      "Six minutes for each. Join those that you don’t want to miss: the bell rings before they begin.",
    room: "Great Hall",
    joined: 12,
  },
  ...PARTS,
];
