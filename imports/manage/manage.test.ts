/*
 * Runs the management commands one after another against a single store in a temporary folder, and
 * checks what they answer, what they refuse and what the documents hold afterwards. The tests
 * depend on their order: the first makes the event "Tide Talks" and gives it the slug "tides",
 * under which later ones find it with the people and sessions imported there. `manage` runs a
 * command and resolves to its answer, while `said` gathers what was printed on the way. Several
 * tests put back a name, a slug or dates at their end, because those that follow count on them.
 */
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { chownSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { openCommands } from "imports/manage/testing";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { createLoginToken, endSessions } from "korvessa-platform/accounts/login-tokens";
import { checkPassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import { testFolder } from "korvessa-platform/store/testing";
import { countBy, omit } from "korvessa-vendor/lodash";
import { expect, test, vi } from "vitest";

const { folder, said, manage } = openCommands();
const examples = join(import.meta.dirname, "../../examples");

/**
 * Options in `more` come after the usual ones, so a repeated one such as --name takes the place of
 * the default. The time zone is left out beside --copy-from: given here, it would hide whether a
 * copy takes the zone of the event it is made from.
 */
const create = (...more: string[]) =>
  manage(
    ...["create-event", "--account", "Harbour", "--name", "Tide Talks", "--email", "Boss@example.org"],
    ...["--starts", "2027-05-04", "--ends", "2027-05-06"],
    ...(more.includes("--copy-from") ? [] : ["--time-zone", "Europe/Oslo"]),
    ...more,
  );

const profiles = getCollection("people-profiles");

test("an event is made with its administrator, changed, and filled from the examples", async () => {
  const made = await create();
  expect(said[0]).toMatch(`A new store begins in "${folder}"`);
  const event = getCollection("communities").findOne({ slug: "tide-talks" }) ?? expect.fail();
  // Days are those of the event's own zone. Oslo is two hours ahead of UTC in May, so 4 May begins
  // there at 22:00 UTC on 3 May, and 6 May lasts until a millisecond before 22:00 UTC.
  expect(event.startsAt).toEqual(new Date("2027-05-03T22:00:00Z"));
  expect(event.endsAt).toEqual(new Date("2027-05-06T21:59:59.999Z"));
  expect(event).toMatchObject({
    isPublicMeetingsReminderEnabled: true,
    isPrivateMeetingsReminderEnabled: true,
  });
  // The link for setting a password is cut out of the answer, from "http" up to the next white
  // space. Its token leads to the user, the user to the person, and the person to the profile in
  // this event, which has to be an administrator's.
  const token = new URL(/http\S+resetPasswordToken\S+/.exec(made)?.[0] ?? "").searchParams.get(
    "resetPasswordToken",
  );
  const { userId } = getCollection("password-reset-tokens").findValid({ token }) ?? {};
  const person = getCollection("people").findOne({ userId });
  expect(person?.primaryEmail()).toBe("boss@example.org");
  expect(profiles.findOne({ personId: person?._id, communityId: event._id })?.isAdmin()).toBe(true);

  const file = join(folder, "fields.json");
  // A key with a dot reaches into a nested object: "imisIntegration.baseUrl" comes back below as
  // `imisIntegration: { baseUrl }`. The domain is not named in the file, and follows the new slug.
  writeFileSync(file, JSON.stringify({ slug: "tides", "imisIntegration.baseUrl": "https://imis.example" }));
  await manage("update-event", "tide-talks", file, "--launch");
  expect(getCollection("communities").findOne(event._id)).toMatchObject({
    slug: "tides",
    domain: "tides.localhost",
    hasLaunched: true,
    imisIntegration: { baseUrl: "https://imis.example" },
  });

  for (const [kind, count] of [
    ["people", 8],
    ["organizations", 3],
    ["agenda", 7],
  ] as const)
    expect(await manage("import", "tides", join(examples, `${kind}.csv`), "--as", kind)).toMatch(
      `${count} added`,
    );
  // The file knows sessions by their own ids, "S-4a" and "S-4", while `parentId` has to hold the
  // `_id` that the store gave to the latter.
  const part = getCollection("meetings").findOne({ communityId: event._id, externalId: "S-4a" });
  expect(part?.parentId).toBe(getCollection("meetings").findOne({ externalId: "S-4" })?._id);
  const preview = await manage(
    "import",
    "tides",
    join(examples, "people.csv"),
    "--as",
    "people",
    "--preview",
  );
  // The dot in these patterns stops at the end of a line, so a column and what is said about it
  // must stand on the same line of the preview. That also keeps the remark on "Tags" from being
  // taken for one on "Ribbons".
  expect(preview).toMatch(/Job title +→ title/);
  expect(preview).toMatch(/firstName .*"Full name"/);
  expect(preview).toMatch(/Tags .*members choose their own too/);
  expect(preview).not.toMatch(/Ribbons .*members choose/);
});

test("whoever leaves the time zone open, or writes an account otherwise, hears what has come of it", async () => {
  const event = ["--name", "Pier Days", "--starts", "2027-06-04", "--ends", "2027-06-05"];
  const made = await manage("create-event", "--account", "Harbor", "--email", "boss@example.org", ...event);
  // The zone is read from the stored event instead of being written down here, since none was
  // given and the answer has to name whichever one the event got.
  const { timeZone } = getCollection("communities").findOne({ slug: "pier-days" }) ?? expect.fail();
  expect(made).toMatch(`hours are those of ${timeZone}.`);
  expect(made).toMatch('The account "Harbor" is new, beside Harbour.');
  // The counterpart: "Harbour" exists already and `create` names a time zone, so neither remark
  // may appear.
  expect(await create("--slug", "piers", "--name", "Piers")).not.toMatch(/is new|hours are/);
});

test("a copied event looks like the other one, and is no more open, unless its maker says so", async () => {
  await create("--slug", "first", "--theme", "BLUE_ROCK", "--access", "PRIVATE");
  await manage("update-event", "first", "--disable", "GAMIFICATION", "--enable", "TRADE_SHOW");
  const { features } = getCollection("communities").findOne({ slug: "first" }) ?? expect.fail();
  // Only SURVEYS is asked for as a part, yet theme, access and features are expected in the copy
  // as well: they come along without being named. "third" differs from "second" in nothing but its
  // slug and --access, which shows that a given option wins over the copied value.
  await create("--slug", "second", "--copy-from", "first", "--parts", "SURVEYS");
  await create("--slug", "third", "--copy-from", "first", "--parts", "SURVEYS", "--access", "PUBLIC");
  const made = { theme: "BLUE_ROCK", permissionsMode: "PRIVATE", features };
  expect(getCollection("communities").findOne({ slug: "second" })).toMatchObject(made);
  expect(getCollection("communities").findOne({ slug: "third" })?.permissionsMode).toBe("PUBLIC");
});

test("a command that is repeated makes no second event, and a mistaken one goes only for good", async () => {
  // These are the same arguments as in the first test, whose event has the slug "tides" by now.
  // "tide-talks" is therefore free again, and the repetition has to be noticed by something other
  // than the slug.
  await expect(create()).rejects.toThrow('"update-event tides --administrator boss@example.org"');
  const hasThird = () => getCollection("communities").find({ slug: "third" }).count() === 1;
  // Without --for-good the command merely tells what it would remove, so the event must still be
  // there afterwards.
  expect(await manage("remove-event", "third")).toMatch("would remove Tide Talks (third), with 1 people");
  expect(hasThird()).toBe(true);
  await manage("remove-event", "third", "--for-good");
  expect(hasThird()).toBe(false);
  // Exactly one job: the first call, which only announced the removal, must not have queued one.
  expect(getCollection("jobs").find({ type: "CLEANUP_DATABASE" }).count()).toBe(1);
});

test("whoever no longer administers an event is named with those who do, and somebody always does", async () => {
  const change = (...options: string[]) => manage("update-event", "tides", ...options);
  const agency = "agency@example.org";
  const both = "Administered by: boss@example.org, agency@example.org";
  await change("--event-staff", agency);
  expect(await change("--administrator", agency)).toBe(both);
  // Being staff and being an administrator are separate: the agency loses the first and keeps the
  // second, and the answer has to say so, as its access does not end with this.
  expect(await change("--remove-event-staff", agency)).toMatch(`${agency} administers it all the same`);
  // An id from an outside list and a check-in belong to the event where they arose. They are put
  // on the administrators before the copy is made, so that the two queries below can show that the
  // copy has the people but neither of these marks.
  const cameAs = { "membership.externalId": "2", "membership.checkedInEventAt": new Date() };
  profiles.table.update({ "membership.isAdmin": true }, { $set: cameAs });
  expect(
    await create("--slug", "copied", "--copy-from", "tides", "--parts", "PEOPLE_PROFILE_ADMINS"),
  ).toMatch(both);
  const { _id: communityId } = getCollection("communities").findOne({ slug: "copied" }) ?? expect.fail();
  expect(profiles.find({ communityId, "membership.isAdmin": true }).count()).toBe(2);
  expect(profiles.findOne({ communityId, "membership.externalId": "2" })).toBeUndefined();
  // `$ne: null` finds documents in which the field is set, so finding none means that nobody
  // counts as checked in at the copied event.
  expect(profiles.findOne({ communityId, "membership.checkedInEventAt": { $ne: null } })).toBeUndefined();
  // Removal holds for the named event alone. The agency was copied into "copied" as an
  // administrator above, and the answer must point to that event, where it goes on administering.
  const removed = await change("--remove-administrator", agency);
  expect(said).toContain(`No longer administrators, but still members: ${agency}`);
  expect(said.at(-2)).toMatch(`${agency} goes on administering copied: `);
  expect(removed).toBe("Administered by: boss@example.org");
  const last = ["--remove-administrator", "boss@example.org"];
  // An event keeps at least one administrator. Naming the same person for removal and for
  // appointment does not get round this, but a removal that brings a successor in the same command
  // passes, so the rule looks at who is left after both changes.
  await expect(change(...last)).rejects.toThrow("Nobody would administer Tide Talks");
  await expect(change(...last, "--administrator", "boss@example.org")).rejects.toThrow("Nobody would");
  expect(await change(...last, "--administrator", agency)).toBe(`Administered by: ${agency}`);
  // Puts the first administrator back in place of the agency.
  await change("--remove-administrator", agency, "--administrator", "boss@example.org");
});

test("an import that was broken off does not put its older rows in the place of those of the next one", async () => {
  const communityId = getCollection("communities").findOne({ slug: "tides" })?._id;
  const row = { Id: "late", "E-mail": "late@example.org", "Job title": "Old" };
  const importJobs = getCollection("import-jobs");
  // The mappings of the earlier import of people are reused, so that the columns of the row made
  // by hand fill the same fields as those of a real file.
  const { fieldMappings } = importJobs.findOne({ communityId, dataModelName: "People" }) ?? {};
  // An import as it looks when its process has ended midway: a job still marked "importing", a run
  // that holds the rows, and a queued IMPORT_FILE. Job and run refer to each other, so the job can
  // learn the id of its run only after both are inserted.
  const importJobId = importJobs.insert({
    communityId,
    dataSource: "FileUpload",
    dataModelName: "People",
    status: "importing",
  });
  const importRunToUpdateId = getCollection("import-runs").insert({
    communityId,
    importJobId,
    ranAt: new Date(),
    performanceMetrics: [],
    fieldMappings,
    dataFeedJsonContent: JSON.stringify([row]),
  });
  importJobs.update(importJobId, { $set: { importRunToUpdateId } });
  getCollection("jobs").create("IMPORT_FILE", { importJobId });
  const file = join(folder, "newer.csv");
  writeFileSync(file, "Id,E-mail,Job title\nlate,late@example.org,New\n");
  // "1 updated" and not "1 added" shows the order: the broken-off import was finished first and
  // added the person with the title "Old", then the newer file changed it to "New". The other way
  // round the older title would be the one that stays.
  expect(await manage("import", "tides", file, "--as", "people")).toMatch("0 added, 1 updated");
  expect(importJobs.findOne(importJobId)?.status).toBe("completed");
  expect(profiles.findOne({ communityId, "membership.externalId": "late" })?.title).toBe("New");
});

test("an event that loses its own domain is found below this server's host again", async () => {
  const domainOf = () => getCollection("communities").findOne({ slug: "tides" })?.domain;
  getCollection("communities").table.update({ slug: "tides" }, { $set: { domain: "www.tides.example" } });
  expect(domainOf()).toBe("www.tides.example");
  const file = join(folder, "domain.json");
  // `null` takes the own domain away, and the event falls back to one made of its slug,
  // "tides.localhost".
  writeFileSync(file, JSON.stringify({ domain: null }));
  await manage("update-event", "tides", file);
  expect(domainOf()).toBe("tides.localhost");
});

test("whoever sets an access code hears when it can be found out by trying", async () => {
  const file = join(folder, "code.json");
  const set = (signUpAccessCode: string | null) => {
    // Sign-up is switched together with the code, so that `set(null)` takes the code away and
    // closes sign-up in the same change.
    writeFileSync(file, JSON.stringify({ signUpAccessCode, isSignUpEnabled: signUpAccessCode !== null }));
    return manage("update-event", "tides", file);
  };
  // The remark is advice and no refusal: the short code is stored all the same, as the next line
  // checks.
  expect(await set("2027")).toMatch("can be found out");
  expect(getCollection("communities").findOne({ slug: "tides" })?.signUpAccessCode).toBe("2027");
  // PEOPLE_PROFILE_SETTINGS brings the access code along, so the copy gets the same remark, and
  // the line before the answer tells whose code its members join with.
  expect(
    await create("--slug", "fourth", "--copy-from", "tides", "--parts", "PEOPLE_PROFILE_SETTINGS"),
  ).toMatch("can be found out");
  expect(said.at(-2)).toMatch("join with the access code of Tide Talks, from now on");
  // Neither a long phrase nor having no code at all may cause the remark. `null` comes last and
  // leaves the event without a code.
  for (const other of ["a harbour in spring", null]) expect(await set(other)).not.toMatch("can be found out");
});

test("lists are read as spreadsheets write them", async () => {
  const write = (name: string, text: string): string => {
    writeFileSync(join(folder, name), text);
    return join(folder, name);
  };
  const people = write(
    "guests.csv",
    "\uFEFFsep=;\r\nGiven name;Surname;Post;About\r\nAda;Ek;ada@example.org;a; b\r\n\r\nBo;Ek;bo;\nCy;Ek;bo;\r\n",
  );
  const invite = ["import", "tides", people, "--as", "people", "--map"];
  await expect(manage(...invite, "Post=Letters")).rejects.toThrow('no field "Letters", only: Id, E-mail');
  // Bo and Cy fail for the same reason, so it is given once with both rows below it. Ada is added
  // although they fail: a bad row does not hold up the others.
  expect(await manage(...invite, "Post=E-mail")).toBe(
    [
      "1 added, 0 updated, 0 unchanged, 0 removed, 2 failed:",
      '  "bo" is no e-mail address',
      "    Bo, Ek, bo",
      "    Cy, Ek, bo",
      "Columns that fill nothing: field5. --preview shows what they could.",
    ].join("\n"),
  );
  const sessions = write(
    "sessions.csv",
    "Start time,Session title,Tag,End time,Room,Speakers\n9:30,Low tide,04/05/2027,10:15,Pier,ada@example.org;eve@example.org\n",
  );
  // One column may be mapped twice: "Tag" joins "Start time" to make the start and "End time" to
  // make the end, as in "04/05/2027 9:30".
  const day = ["--map", "Tag=Start", "--map", "Tag=End"];
  const read = ["import", "tides", sessions, "--as", "agenda", ...day];
  await expect(manage(...read, "--map", "Subject=name")).rejects.toThrow('no column "Subject"');
  // 04/05 can be 4 May or 5 April, so the row is refused until --dates tells the order. The same
  // answer also mentions the missing ids and the speaker whom the event does not know.
  expect(await manage(...read)).toMatch(
    /"04\/05\/2027 9:30" in the columns "Start time", "Tag" is no date.*\n(.*\n)*No column has ids: .*\nLeft out, .*: eve@example\.org\.$/,
  );
  // What was said besides the rows is not said again.
  expect(await manage(...read, "--dates", "DD/MM/YYYY H:mm")).toMatch(
    /^1 added.*\nWhat came, or is new:\n.*Low tide.*$/,
  );
  const talk = getCollection("meetings").findOne({ name: "Low tide" });
  // 9:30 in Oslo is 7:30 UTC in May, and the time until 10:15 makes 45 minutes.
  expect(talk).toMatchObject({ startsAt: new Date("2027-05-04T07:30:00Z"), duration: 45 });
  // Two speakers were named and one membership exists: the unknown address was left out without
  // failing the session.
  expect(getCollection("meetings-memberships").find({ meetingId: talk?._id }).count()).toBe(1);

  writeFileSync(
    sessions,
    "Session title,Start,State\nLow tide,2027-05-04 09:30,Off\nHigh tide,2027-05-04 15:30,On\n",
  );
  const again = ["import", "tides", sessions, "--as", "agenda", "--remove"];
  await expect(manage(...again, "Status=off")).rejects.toThrow('no column "Status"');
  // "off" has to match the "Off" of the file, whatever its case. The row carries no id, and still
  // the session that was imported before is recognised and removed, while "High tide" is added in
  // the same run.
  expect(await manage(...again, "State=off")).toMatch(
    /^1 added, 0 updated, 0 unchanged, 1 removed\nWhat went:\n    Low tide, 2027-05-04 09:30, Off\nWhat came/,
  );
  // Holds whether the document is gone or merely carries a date in `removedAt`.
  expect(getCollection("meetings").findOne({ _id: talk?._id, removedAt: null })).toBeUndefined();

  writeFileSync(sessions, "Session title,Start,Poster\nEbb,2027-05-04 11:00,P-12\nFlow,2027-05-04 12:00,\n");
  const posters = ["import", "tides", sessions, "--as", "agenda"];
  // "Poster" is taken for a yes-or-no field, which "P-12" cannot fill, so "Ebb" fails while
  // "Flow", whose value is empty, is added. The answer has to offer the option that helps: a
  // mapping to nothing.
  expect(await manage(...posters)).toMatch(/1 failed:\n.*Boolean\n.*P-12\n.* --map "Poster="\.\n/);
  // With the column set aside "Ebb" is added, and "Flow" is unchanged because the first run had
  // already stored it.
  expect(await manage(...posters, "--map", "Poster=")).toMatch("1 added, 0 updated, 1 unchanged");
});

test("of many changed rows an answer tells first who has taken whose place", async () => {
  const file = join(folder, "crew.csv");
  // Writes 21 rows. C0 to C19 keep their names and change in their title alone, while C20 keeps
  // its id and gets another name and address, as when a number in a list passes to somebody else.
  const send = (title: string, last: string, ...options: string[]): Promise<string> => {
    const crew = Array.from({ length: 20 }, (_, at) => `C${at},Crew,crew${at}@example.org,${title}`);
    writeFileSync(
      file,
      ["Id,First name,E-mail,Job title", ...crew, `C20,${last},${last}@example.org,`].join("\n"),
    );
    return manage("import", "tides", file, "--as", "people", ...options);
  };
  await send("Sailor", "Wim");
  // The emptied title changes twenty rows, and the one that matters is the last in the file. The
  // answer must bring it out nevertheless, with the name it replaces. A preview stores nothing, so
  // the real run after it still finds Wim.
  expect(await send("", "Olga", "--preview")).toMatch(/place:\n.*Olga.* \(in place of: Wim\)$/);
  expect(await send("", "Olga")).toMatch("(in place of: Wim)\n");
});

test("exported people tell table programs their encoding, and can be imported again", async () => {
  const file = join(folder, "exported.csv");
  await manage("export-people", "tides", file);
  // The mark at the beginning tells table programs that the file is UTF-8; reading it as "utf8" in
  // Node.js keeps the mark in the string, where the pattern can see it.
  expect(readFileSync(file, "utf8")).toMatch(/^\uFEFF"Id"/);
  const again = ["import", "tides", file, "--as", "people", "--list"];
  // Nothing may count as changed when the export is read again, so each exported value has to be
  // read back as the one that is stored.
  expect(await manage(...again, "new")).toMatch("0 added, 0 updated");
});

test("an event shows its own look, and invites each member once", async () => {
  const event = getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const communityId = event._id;
  const logo = join(folder, "logo.svg");
  writeFileSync(logo, "<svg/>");
  await expect(manage("update-event", "tides", "--logo", join(examples, "people.csv"))).rejects.toThrow(
    "picture",
  );
  // A banner needs a home page to stand on, and the event has had none so far; `createPages` makes
  // it, after which the same option works.
  await expect(manage("update-event", "tides", "--banner")).rejects.toThrow("no home page yet");
  await createPages(event);
  // The second round repeats everything with another place. It must rewrite the banner of the
  // first one rather than add another, which is why exactly one is expected below, with "Quay".
  for (const place of ["Pier", "Quay"]) {
    const file = join(folder, "place.json");
    writeFileSync(file, JSON.stringify({ location: place }));
    await manage("update-event", "tides", file, "--logo", logo, "--banner", logo, "--color", "#0f766e");
  }
  const banners = getCollection("widgetConfigs").find({ communityId, widgetType: "Hero" }).fetch();
  expect(banners).toEqual([expect.objectContaining({ firstSubheading: "4 – 6 May 2027, Quay" })]);
  const shown = () =>
    getCollection("images").findOne(
      Object(getCollection("widgetConfigs").findOne({ communityId, widgetType: "Hero" })).backgroundImageId,
    );
  // Without a file, --banner must leave the event with the picture it was given before.
  await manage("update-event", "tides", "--banner");
  expect(shown()?.filename).toBe("logo.svg");
  // Its banner is still known as its own when it writes dates otherwise now.
  getCollection("communities").table.update({ _id: communityId }, { $set: { isUSDateFormat: true } });
  const days = ["--starts", "2028-05-02", "--ends", "2028-05-03", "--location", "Pier"];
  await create("--name", "Next Tides", "--copy-from", "tides", ...days);
  const next = getCollection("communities").findOne({ slug: "next-tides" }) ?? expect.fail();
  // `create` gives no zone when it copies, so this one can only have come from "tides".
  expect(next.timeZone).toBe("Europe/Oslo");
  const copied = getCollection("widgetConfigs").find({ communityId: next._id, widgetType: "Hero" }).fetch();
  // The banner comes along as a layout, but speaks of the new event: its name, its days and its
  // place.
  expect(copied).toMatchObject([{ headline: "Next Tides", firstSubheading: "2 – 3 May 2028, Pier" }]);
  const styled = getCollection("communities").findOne(communityId);
  expect(styled?.logoImage()?.filename).toBe("logo.svg");
  // The colour is not a field of the event itself. It is kept in the style settings to which the
  // event refers by `globalStyleSettingId`.
  const style = getCollection("styleSettings").findOne(styled?.globalStyleSettingId);
  expect(style).toMatchObject({ theme: { colors: { primary: "#0f766e" } } });

  const shownMaps = () =>
    getCollection("navLinks").find({ communityId, name: "Maps", showOnMobile: true }).count();
  // Makes the zero after hiding mean something: links of that name were shown before.
  expect(shownMaps()).toBeGreaterThan(0);
  await manage("update-event", "tides", "--disable", "GAMIFICATION", "--hide", "Game", "Maps");
  expect(shownMaps()).toBe(0);
  // What is left on the home page stands side by side again.
  const home = getCollection("widgetConfigs").findOne({
    communityId,
    widgetName: "Mobile Home Screen Buttons",
  });
  const left = getCollection("navLinks").find({ widgetConfigId: home?._id, showOnMobile: true });
  // Counts the links in each row by the id of their parent. Those without a parent are gathered
  // under an empty key, which is dropped; what is left must be three rows of two, with no button
  // standing alone.
  const rows = countBy(left.fetch(), ({ parentId }) => parentId ?? "");
  expect(Object.values(omit(rows, ""))).toEqual([2, 2, 2]);
  expect(getCollection("communities").findOne(communityId)?.features).not.toContain("GAMIFICATION");
  await expect(manage("update-event", "tides", "--show", "Caves")).rejects.toThrow("Caves");

  // Nothing listens on this port, so connections are refused and the mails stay in the queue,
  // which the answer below has to report with their number. The setting is shared by the whole
  // process and remains for the tests after this one.
  Object.assign(settings, { mail: { server: "smtp://127.0.0.1:9" } });
  // The number of recipients of each queued invitation, oldest first.
  const audience = () =>
    getCollection("communication-campaigns")
      .find({ communityId, name: "Invitation", status: "queued" }, { sort: { createdAt: 1 } })
      .map(({ audienceList }) => audienceList?.length);
  // The address is found although its letters differ in case from the stored ones.
  await manage("invite", "tides", "--to", "INGRID.solheim@example.com");
  await expect(manage("invite", "tides", "--to", "nobody@example.org")).rejects.toThrow("nobody@example.org");
  await manage("invite", "tides");
  expect(await manage("invite", "tides")).toMatch(/already.*\n\d+ mails still wait.*ECONNREFUSED/);
  await manage("invite", "tides", "--all", "--subject", "Another pier");
  const members = getCollection("people-profiles").find({ communityId }).count();
  // Three commands sent something: one mail to the single address, then to everybody except that
  // person, then to all because of --all. The refused command and the one that found everybody
  // invited must not leave a campaign behind.
  expect(audience()).toEqual([1, members - 1, members]);
  // Links in mails that are already on their way carry the old slug, so the answer names the
  // command that sends new ones. The slug is then changed back for the tests that follow.
  expect(await manage("update-event", "tides", "--slug", "ebb")).toMatch('"invite ebb --all" sends new ones');
  await manage("update-event", "ebb", "--slug", "tides");
});

test("who wants no e-mails is named, and gets one that is for them alone", async () => {
  const { _id: communityId, accountId } =
    getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const address = "ingrid.solheim@example.com";
  const userId = getCollection("users").findOneByEmail(address, accountId)?._id ?? expect.fail();
  const personId = getCollection("people").findOne({ userId })?._id;
  const setting = { "membership.communicationPreferences.email.disableAll": true };
  profiles.update({ personId, communityId }, { $set: setting });
  const campaigns = getCollection("communication-campaigns");
  const last = () => campaigns.findOne({ communityId, status: "queued" }, { sort: { createdAt: -1 } });
  // Not even --all overrides the wish of a member: the address is listed in the answer and missing
  // from the audience.
  expect(await manage("invite", "tides", "--all")).toMatch(`want no e-mails, and get none:\n  ${address}\n`);
  expect(last()?.audienceList).not.toContain(userId);
  // Named by --to, the same person does get the mail. It goes out under the category
  // "auth-link-message" and to nobody else.
  expect(await manage("invite", "tides", "--to", address)).toMatch("1 invited");
  expect(last()).toMatchObject({ audienceList: [userId], messageCategory: "auth-link-message" });
  // Takes the wish back, so that it does not count in later tests.
  profiles.update({ personId, communityId }, { $unset: setting });
});

test("whom no invitation reaches is named, and each address gets its own", async () => {
  const { _id: communityId, accountId } =
    getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const user = getCollection("users").findOneByEmail("lena.brandt@example.com", accountId) ?? expect.fail();
  const personId = getCollection("people").findOne({ userId: user._id })?._id;
  const campaigns = getCollection("communication-campaigns");
  const invitation = { communityId, name: "Invitation", audienceList: user._id };
  // Writes by hand what a delivery leaves behind: a run of the newest invitation to this user, and
  // a log entry for the profile with the address and the outcome. `audienceList: user._id` matches
  // campaigns whose list contains the user. Since the newest one is chosen, call it after the
  // "invite" that it belongs to.
  const send = (emailAddress: string, outcome: object) => {
    const campaignId = campaigns.findOne(invitation, { sort: { createdAt: -1 } })?._id;
    const campaignRunId = getCollection("communication-campaignRuns").insert({ communityId, campaignId });
    const profileId = profiles.findOne({ personId, communityId })?._id;
    const copy = { communityId, campaignRunId, profileId, started: true, emailAddress, ...outcome };
    getCollection("communication-campaignRunLogs").insert(copy);
  };
  const correct = (address: string) =>
    getCollection("users").update(user._id, { $set: { emails: [{ address, verified: false }] } });
  send("lena.brandt@example.com", { emailFailed: true, emailFailErrors: "550 No such user" });
  // A refused address is reported together with the words of the mail server, so that whoever
  // invites can see what to correct.
  expect(await manage("invite", "tides")).toMatch("lena.brandt@example.com: 550 No such user");
  correct("lena@example.com");
  // A corrected address counts as not yet invited, so the plain command reaches it, and the next
  // one has nothing left to do.
  expect(await manage("invite", "tides")).toMatch("1 invited");
  expect(await manage("invite", "tides")).toMatch("already");
  // Somebody else's server has taken it.
  const sent = { emailSent: true, completedAt: new Date() };
  send("lena@example.com", sent);
  // Delivery alone is not enough for "already": the link in the mail has to work still, and
  // therefore a login token for the same address is made beside the log entry.
  createLoginToken(user._id, { realm: communityId, mailedTo: "lena@example.com" });
  expect(await manage("invite", "tides")).toMatch("already");
  correct("lena.b@example.com");
  expect(await manage("invite", "tides")).toMatch("1 invited");
  // With the first address again, its link has ended.
  correct("lena@example.com");
  // The address is one that had its mail before, but its token is ended here, so the entry of a
  // successful delivery must not keep a new mail back.
  endSessions(user._id);
  send("lena@example.com", sent);
  expect(await manage("invite", "tides")).toMatch("1 invited");

  // The button works for two weeks, and has to do so still when the event begins.
  const events = getCollection("communities").table;
  // Keeps the real dates of the event, which the last line of this test puts back.
  const [before] = events.find({ selector: { _id: communityId }, fields: { startsAt: 1, endsAt: 1 } });
  const notes = (name: string) =>
    profiles.update({ personId, communityId }, { $set: { [`membership.${name}`]: new Date() } });
  // A program that scans mails has opened the link.
  notes("firstSignedInAt");
  const daysAhead = (days: number) => new Date(Date.now() + days * 24 * 60 * 60 * 1000);
  // With 14 days for a link, one sent 13 days ago works for one more day and 15 days ago for none.
  // Sent 10 days ago it ends in 4 days, before a start in 5, so a new one goes out; sent 8 days
  // ago it lasts 6 and will do. In the first case the start is still 10 days off, and the short
  // rest is no reason yet. A start of -1 is an event that has begun.
  for (const [sentBefore, startsIn, answer] of [
    [13, 10, "already"],
    [15, 10, "1 invited"],
    [10, 5, "1 invited"],
    [8, 5, "already"],
    [8, -1, "already"],
  ] as const) {
    events.update({ _id: communityId }, { $set: { startsAt: daysAhead(startsIn) } });
    createLoginToken(user._id, { realm: communityId, mailedTo: "lena@example.com" });
    // Entries of the round before are removed, or their dates would decide along with the one
    // written next.
    getCollection("communication-campaignRunLogs").remove({ communityId, emailAddress: "lena@example.com" });
    send("lena@example.com", { ...sent, completedAt: daysAhead(-sentBefore) });
    expect(await manage("invite", "tides")).toMatch(answer);
  }
  // Registration is what settles it: the mail is 15 days old, as in the case above that led to a
  // new one, and the answer is "already".
  notes("firstRegisteredAt");
  send("lena@example.com", { ...sent, completedAt: daysAhead(-15) });
  expect(await manage("invite", "tides")).toMatch("already");

  events.update({ _id: communityId }, { $set: { endsAt: daysAhead(-1) } });
  // Once the event is over a general invitation is refused, but a person who is named can still
  // get a link, for instance to look something up.
  await expect(manage("invite", "tides")).rejects.toThrow('"Tide Talks" is over');
  expect(await manage("invite", "tides", "--to", "lena@example.com")).toMatch("1 invited");
  events.update({ _id: communityId }, { $set: { ...before } });
});

test("an event that moves takes its banner and its game along, and leaves the words that somebody has written", async () => {
  const communities = getCollection("communities");
  const widgets = getCollection("widgetConfigs");
  const { _id = "" } = communities.findOne({ slug: "tides" }) ?? {};
  const file = join(folder, "days.json");
  // Empties `said` first and returns all that was printed, since the remarks on game and banner
  // may come before the last answer.
  const change = async (fields: object) => {
    writeFileSync(file, JSON.stringify(fields));
    said.length = 0;
    await manage("update-event", "tides", file);
    return said.join("\n");
  };
  const banner = () => widgets.findOne({ communityId: _id, widgetType: "Hero" });
  const game = { startsAt: "2027-05-04 9:00", endsAt: "2027-05-05T16:00", activityRules: {} };
  await change({ gameSettings: game });
  const moved = await change({ startsAt: "2027-05-18", endsAt: "2027-05-21" });
  // The start moves by 14 days and the end by 15; the game follows the start. Its 4 May 9:00
  // becomes 18 May, its 5 May 16:00 becomes 19 May, and the hours on the clock stay.
  expect(moved).toMatch("moves along: 2027-05-18 09:00 – 2027-05-19 16:00");
  // The month comes first because an earlier test switched this event to the American way of
  // writing dates.
  expect(banner()).toMatchObject({ firstSubheading: "May 18 – 21, 2027, Quay" });
  expect(communities.findOne(_id)?.gameSettings?.startsAt).toEqual(new Date("2027-05-18T07:00:00Z"));
  // Only the end changes here, so there is no shift that the game could follow.
  expect(await change({ endsAt: "2027-05-20" })).toMatch("stays where it was");

  widgets.update({ _id: banner()?._id, communityId: _id }, { $set: { firstSubheading: "In spring" } });
  expect(await change({ name: "Tides", startsAt: "2027-05-04", endsAt: "2027-05-06" })).toMatch(
    "goes on saying “In spring”",
  );
  // Each line of the banner is judged by itself: the headline still was the event's name and
  // follows it, while the line below had been rewritten by somebody and stays.
  expect(banner()).toMatchObject({ headline: "Tides", firstSubheading: "In spring" });
  expect(communities.findOne(_id)?.gameSettings?.endsAt).toEqual(new Date("2027-05-05T14:00:00Z"));
  await change({ name: "Tide Talks" });
});

test("members can meet at the times that a command sets, and another one arranges it for them", async () => {
  const { _id: communityId } = getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const sets = getCollection("meetings-timeSlotSets");
  // A new event has usual times.
  expect(sets.find({ communityId }).count()).toBe(3);
  const options = ["--until", "12:00", "--break", "5", "--places", "Pier", "Bench"];
  // Run twice with different hours, the command must replace the times of the first run; otherwise
  // six sets would be found instead of three.
  for (const from of ["8:00", "9:00"]) await manage("meeting-times", "tides", "--from", from, ...options);
  // One set for each day. 9:00 in Oslo is 7:00 UTC, and the end is stored as 11:30 there instead
  // of 12:00, so that a meeting of 30 minutes that begins then is over by noon.
  expect(sets.find({ communityId }, { sort: { startsAt: 1 } }).fetch()).toMatchObject(
    [4, 5, 6].map((day) => ({
      startsAt: new Date(`2027-05-0${day}T07:00:00Z`),
      endsAt: new Date(`2027-05-0${day}T09:30:00Z`),
      breakDuration: 5,
    })),
  );
  await expect(manage("meeting-times", "tides", "--from", "16:45")).rejects.toThrow("no time for 30 minutes");
  // The first day begins at one there, and the last one has meetings too.
  const spring = ["--time-zone", "Africa/Cairo", "--starts", "2027-04-30", "--ends", "2027-05-02"];
  await create("--name", "Nile Talks", "--slug", "nile", ...spring);
  const nile = getCollection("communities").findOne({ slug: "nile" }) ?? expect.fail();
  expect(sets.find({ communityId: nile._id }).count()).toBe(3);

  const [requester, requestee] = profiles.find({ communityId }, { limit: 2 }).fetch();
  getCollection("meetings-wantToMeet").insert({
    communityId,
    requesterId: requester?.personId,
    requesteeId: requestee?.personId,
  });
  // One wish between two members is enough for a private meeting, and none is left over.
  expect(await manage("arrange-meetings", "tides")).toBe("Meetings arranged: 1. Wishes left: 0.");
  const meeting = getCollection("meetings").findOne({ communityId, isPrivate: true });
  expect(meeting?.locationName()).toBe("Bench");

  // A mistyped place goes, one where somebody meets stays, and so do the times that are not named.
  const times = () => sets.find({ communityId }, { sort: { startsAt: 1 } }).fetch();
  const before = times();
  const places = (...options: string[]) => manage("meeting-times", "tides", ...options);
  await places("--places", "Tabel 6");
  // Both options work in one command, so a spelling can be corrected in a single step. The answer
  // lists the places that remain.
  expect(await places("--remove-places", "Tabel 6", "--places", "Table 6")).toBe(
    "Places to book: Bench, Pier, Table 6",
  );
  await expect(places("--remove-places", "Bench")).rejects.toThrow("booked");
  await expect(places("--remove-places", "Tabel 6")).rejects.toThrow("no place");
  // None of the commands on places named a time, so the sets must be exactly as before.
  expect(times()).toEqual(before);
  await places("--minutes", "20");
  // --minutes alone changes the length; the beginnings and the break of 5 minutes stay. `endsAt`
  // is left out of the comparison.
  expect(times()).toMatchObject(before.map(({ startsAt }) => ({ startsAt, duration: 20, breakDuration: 5 })));

  // An event that is postponed takes along what people have agreed on, and tells them.
  const told = () =>
    getCollection("communication-campaigns")
      .find({ communityId, name: "Private Meeting Changed Notification", status: { $ne: "template" } })
      .map(({ audienceList }) => audienceList?.length);
  const file = join(folder, "postponed.json");
  const meetings = getCollection("meetings");
  const begins = meetings.findOne(meeting?._id)?.startsAt;
  const later = (days: number, date?: Date) => new Date(Number(date) + days * 24 * 60 * 60 * 1000);
  // On the next days others have the same table at the same time.
  for (const day of [1, 2])
    meetings.insert({
      communityId,
      name: `Day ${day}`,
      isPrivate: true,
      startsAt: later(day, begins),
      duration: 20,
      locationId: meeting?.locationId,
    });
  // The shifts are counted from the original 4 May, not from the row before. In the second row the
  // event ends on 12 May, while the meetings fall on 11, 12 and 13 May: one is after the end, and
  // is moved and reported all the same. The last row brings everything back.
  for (const [days, startsAt, endsAt, answer] of [
    [1, "2027-05-05", "2027-05-07", "Private meetings move along: 3, and their people are told."],
    [7, "2027-05-11", "2027-05-12", "After its end now: 1."],
    [0, "2027-05-04", "2027-05-06", "Private meetings move along: 3, and their people are told."],
  ] as const) {
    writeFileSync(file, JSON.stringify({ startsAt, endsAt }));
    said.length = 0;
    await manage("update-event", "tides", file);
    expect(said.join("\n")).toContain(answer);
    expect(meetings.findOne(meeting?._id)?.startsAt).toEqual(later(days, begins));
    expect(times().map((each) => each.startsAt)).toEqual(before.map((each) => later(days, each.startsAt)));
  }
  // One message per move, each to the two people of the arranged meeting. The two meetings
  // inserted by hand have no participants, and so add nobody.
  expect(told()).toEqual([2, 2, 2]);
  // Of a mistyped year the meetings would not come back.
  writeFileSync(file, JSON.stringify({ startsAt: "2024-05-04", endsAt: "2024-05-06" }));
  await expect(manage("update-event", "tides", file)).rejects.toThrow("in the past");
  expect(meetings.findOne(meeting?._id)?.startsAt).toEqual(begins);
});

test("nothing of an event changes when a part of what is wished cannot be done", async () => {
  const file = join(folder, "place.json");
  writeFileSync(file, JSON.stringify({ location: "Nowhere" }));
  const links = () => getCollection("navLinks").find({ name: "Agenda", showOnMobile: true }).count();
  const before = links();
  // "Agenda" could be hidden and the place could be changed, but "Caves" is unknown. The whole
  // command must fail before any of it is written.
  await expect(manage("update-event", "tides", file, "--hide", "Agenda", "Caves")).rejects.toThrow("Caves");
  expect(getCollection("communities").findOne({ slug: "tides" })?.location).not.toBe("Nowhere");
  expect(links()).toBe(before);
  // With no such link shown at the beginning, the comparison before this line would hold for any
  // outcome.
  expect(before).toBeGreaterThan(0);
});

test("an event says things in its own words until it takes them back", async () => {
  const { _id: communityId } = getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const file = join(folder, "words.json");
  // Passes the words through a file and returns the stored terms in the order of their keys, so
  // that a whole state can be compared at once.
  const say = async (words: object) => {
    writeFileSync(file, JSON.stringify(words));
    await manage("update-event", "tides", "--words", file);
    const terms = getCollection("terms").find({ communityId }, { sort: { key: 1 } });
    return terms.map(({ key, customTerm }) => [key, customTerm]);
  };
  await say({ "sign.in": "Log in", "view.profile": "Profile" });
  const now = [["sign.in", "Enter"]];
  // `null` removes a word, and a key that is named again gets its new one.
  expect(await say({ "sign.in": "Enter", "view.profile": null })).toEqual(now);
  // Taking back "sign.in" would be possible, but the blank word beside it is refused, and so the
  // first must not happen either. The empty change at the end shows that "Enter" is still there.
  await expect(say({ "sign.in": null, "send.message": " " })).rejects.toThrow("send.message");
  await expect(say({ "sign.inn": "Log in" })).rejects.toThrow("sign.inn");
  expect(await say({})).toEqual(now);
});

test("events of one account are listed on a site of its own", async () => {
  const communities = getCollection("communities");
  const event = communities.findOne({ slug: "tides" }) ?? expect.fail();
  const isListed = () => communities.findOne(event._id)?.visibleOnContainer;
  expect(await manage("list-events", "tides")).toMatch(/^Harbour lists its events at http/);
  expect(isListed()).toBe(true);
  // The site gets its name from the account's company, not from the event that was listed first.
  expect(communities.findOneContainerByAccountId(event.accountId)?.name).toBe("Harbour");
  await manage("list-events", "tides", "--remove");
  expect(isListed()).toBe(false);
});

test("a later command for a feed changes what it names, and leaves the rest", async () => {
  // Two attendees who differ in their status, so that a rule on that column can tell them apart.
  const attendees = ["Attending", "Cancelled"].map((status) => ({
    id: `E-${status}`,
    status,
    profile: { email: `${status}@example.org` },
  }));
  await startOutsideSystem(() => ({ attendees, pagination: {} }), "eventbrite");
  const file = join(folder, "feed.json");
  writeFileSync(file, JSON.stringify({ "eventbriteIntegration.authToken": "key" }));
  await manage("update-event", "tides", file);
  // The key is stored with the event by now; the same file is written anew to hold the settings of
  // the feed.
  writeFileSync(file, JSON.stringify({ feedSettings: { eventId: "7" } }));
  const read = (...more: string[]) =>
    manage("import", "tides", "--feed", "eventbrite", "--as", "people", ...more);
  const mappings = () =>
    getCollection("import-jobs").findOne({ "feedInfo.dataSource": "eventbrite" })?.fieldMappings?.mappings;
  const column = ["--map", "status=Credentials"];
  // The cancelled attendee is not added because of --remove, which leaves one.
  expect(await read("--with", file, "--remove", "status=Cancelled", ...column)).toMatch("1 added");
  // Neither the file nor the options are repeated, and still the mapping of the first command is
  // in force.
  expect(await read("--accept-losses")).toMatch("0 added, 0 updated, 2 unchanged");
  expect(mappings()).toEqual({ status: ["credentials"] });
  await read("--map", "ticketClassName=Credentials", "--map", "workCity=Gender");
  // "Credentials" moves to the column named last and leaves "status", which then fills nothing and
  // disappears, while "Gender" is simply added.
  expect(mappings()).toEqual({ ticketClassName: ["credentials"], workCity: ["gender"] });
  // The file with which a feed was set up is named again, and says less than the options did.
  writeFileSync(
    file,
    JSON.stringify({ feedSettings: { eventId: "7" }, importSettings: { timeZone: "UTC" } }),
  );
  // The file says nothing of removals or columns, and that must not be read as a wish to drop
  // them.
  expect(await read("--with", file, "--accept-losses")).toMatch("0 added, 0 updated, 2 unchanged");
  await read("--map", "email=Id", "--map", "email=E-mail");
  expect(mappings()).toMatchObject({ email: ["membership.externalId", "email"] });
  await read("--map", "id=Id");
  // A column can fill several fields. When "id" takes over the external id, "email" loses that one
  // target and keeps the other.
  expect(mappings()).toMatchObject({ email: ["email"], id: ["membership.externalId"] });
  // Several columns can fill tags: the wrong one stays, which its organiser hears.
  expect(await read("--map", "status=Tags")).not.toMatch("goes on");
  expect(await read("--map", "ticketClassName=Tags")).toMatch('"status" goes on filling the same field');
});

test("a feed whose time has ended, or whose column fills a field that is gone, is imported by hand and rests on", async () => {
  const jobs = getCollection("import-jobs");
  const { _id = "" } = jobs.findOne({ "feedInfo.dataSource": "eventbrite" }) ?? {};
  // A feed that is switched on but whose last day is long past, with a column "fax" for a field
  // that does not exist.
  const ended = { "feedInfo.active": true, "importSettings.stopImportsAfter": new Date(0) };
  const $set = { ...ended, "fieldMappings.mappings": { id: ["membership.externalId"], fax: ["fax"] } };
  jobs.table.update({ _id }, { $set });
  await startOutsideSystem(() => ({ attendees: [], pagination: {} }), "eventbrite");
  const read = (...more: string[]) =>
    manage("import", "tides", "--feed", "eventbrite", "--as", "people", ...more);
  expect(await read()).toMatch("0 added");
  // The import by hand goes through and drops the mapping that has no field any more, keeping the
  // valid one.
  expect(jobs.findOne(_id)?.fieldMappings?.mappings).toEqual({ id: ["membership.externalId"] });
  // Reading a feed by hand does not revive it; that takes an interval given with --every, as the
  // next command shows.
  expect(await manage("feeds", "tides")).toMatch("eventbrite people: switched off");
  await read("--every", "60");
  expect(await manage("feeds", "tides")).toMatch("eventbrite people: every 60 minutes");
});

test("feeds are switched, and one that hangs is freed with a note of how it was", async () => {
  const { _id: communityId = "" } = getCollection("communities").findOne({ slug: "tides" }) ?? {};
  const jobs = getCollection("import-jobs");
  const id = jobs.insert({
    communityId,
    dataModelName: "People",
    dataSource: "DataFeed",
    status: "errored",
    errorMessage: "Connection Error",
    importRunToUpdateId: communityId,
    feedInfo: { name: "members", dataSource: "aptify", active: false },
  });
  expect(await manage("feeds", "tides", "--on")).toMatch("members: every 60 minutes");
  expect(await manage("feeds", "tides", "--off", "members")).toMatch("members: switched off");
  await manage("feeds", "tides", "--unlock", "members");
  const freed = jobs.findOne(id);
  const lastUnlock = { previousStatus: "errored", errorMessage: "Connection Error" };
  // Unlocking queues the feed again and lets go of its unfinished run, but what was wrong is kept
  // in `lastUnlock`, since the status itself no longer shows it. A second attempt is refused,
  // because a queued feed does not hang.
  expect(freed).toMatchObject({ status: "queued", lastUnlock });
  expect(freed?.importRunToUpdateId).toBeUndefined();
  await expect(manage("feeds", "tides", "--unlock", "members")).rejects.toThrow("it is queued");
});

test("an event's phone app is told where it belongs, and campaigns how to reach it", async () => {
  const file = join(folder, "phone.json");
  writeFileSync(file, JSON.stringify({ pushNotifications: { appId: "push app", apiKey: "its key" } }));
  const event = getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const { accountId, communityId, siteId } = event.getScope();
  // `toEqual` allows no further fields, so this also shows that the key for sending is not printed
  // with what the app needs.
  expect(JSON.parse(await manage("phone-app", "tides", file))).toEqual({
    korvessaaccountid: accountId,
    korvessacommunityid: communityId,
    korvessasiteid: siteId,
    universallink: "tides.localhost",
    onesignalappid: "push app",
  });
  expect(event.getPushNotificationSettings().apiKey).toBe("its key");
  writeFileSync(file, JSON.stringify({ pushNotifications: { app: "push app" } }));
  // An unknown field is refused with its full path, so that a misspelling such as "app" for
  // "appId" is noticed.
  await expect(manage("phone-app", "tides", file)).rejects.toThrow("pushNotifications.app");
});

test("a supervisor is a user of the installation, with a password", async () => {
  const file = join(folder, "password");
  writeFileSync(file, "a long enough one\n");
  await manage("supervisor", "ada", file);
  const { _id = "" } = getCollection("users").findOne({ username: "ada", isSupervisor: true }) ?? {};
  // The line end in the file is not part of the password. `undefined` means here that there is no
  // objection to it.
  expect(await checkPassword(_id, "a long enough one")).toBeUndefined();
  await manage("supervisor", "ada", "--remove");
  expect(getCollection("users").findOne(_id)).toBeUndefined();
});

test.each([
  [["create-event"], { slug: "tides" }, "taken by another event"],
  [["create-event"], { domain: "other.localhost" }, "--slug"],
  [["create-event"], { email: "boss" }, "e-mail address"],
  [["create-event"], { ends: "2027-05-01" }, "cannot end"],
  [["create-event"], { starts: "4 May" }, "write it as in 2027-05-04"],
  [["create-event"], { domain: "two words" }, "write it as in www.example.org"],
  [["create-event"], { parts: "SURVEYS" }, "--copy-from"],
  [["update-event", "tides"], { slug: "--" }, "needs letters"],
  [["update-event", "tides"], { name: null }, 'cannot be without "name"'],
  [["update-event", "tides"], { domain: "two words" }, "write it as in www.example.org"],
  [["update-event", "tides"], { them: "BLUE_ROCK" }, "them"],
  [["update-event", "nowhere"], { theme: "BLUE_ROCK" }, 'no event "nowhere"'],
])("%j with %j is refused, and nothing is made", async ([command, ...words], given, reason) => {
  const count = () =>
    ["accounts", "communities", "users"].map((name) => getCollection(name).find({}).count());
  const before = count();
  const options = Object.entries(given).flatMap(([name, value]) => [`--${name}`, String(value)]);
  const file = join(folder, "given.json");
  writeFileSync(file, JSON.stringify(given));
  const run =
    command === "create-event"
      ? create("--account", "New", ...options)
      : manage(command ?? "", ...words, file);
  await expect(run).rejects.toThrow(reason);
  expect(count()).toEqual(before);
});

test("a command makes no store where none is, unless it makes the first event", async () => {
  const elsewhere = testFolder();
  vi.stubEnv("DATA_DIR", elsewhere);
  try {
    await expect(manage("feeds", "tides")).rejects.toThrow(`no data in "${elsewhere}"`);
    // A copy needs an event to copy from, so even "create-event" must not begin a store here.
    await expect(create("--copy-from", "tides")).rejects.toThrow("no data in");
    expect(readdirSync(elsewhere)).toEqual([]);
  } finally {
    // The tests that follow need the shared store again, also when an expectation above has
    // failed.
    vi.stubEnv("DATA_DIR", folder);
  }
});

test("an outside system is told of a document only by an event that is connected to it", async () => {
  const { _id: communityId } = getCollection("communities").findOne({ slug: "tides" }) ?? expect.fail();
  const { _id = "" } = profiles.findOne({ communityId }) ?? {};
  const sync = () => manage("sync", "tides", "salesforce-zephorin", "people-profiles", _id);
  // Three states are tried: no connection, a connection to another system, and the right one. Only
  // the last is accepted, and even then the command leaves the telling to a running server.
  await expect(sync()).rejects.toThrow("not connected to salesforce-zephorin");
  const connect = (connectorName: string) =>
    getCollection("communities").table.update(
      { _id: communityId },
      { $set: { salesforceIntegration: { connectorName } } },
    );
  connect("another");
  await expect(sync()).rejects.toThrow("not connected");
  connect("salesforce-zephorin");
  expect(await sync()).toContain("A running server tells it");
});

test("a command that finds no data says so in one line, and to the shell; it leaves nothing there", async () => {
  const folder = testFolder();
  const env = { ...process.env, DATA_DIR: folder };
  // A process of its own is needed here, because the exit code and the error stream are what the
  // shell gets to see.
  const command = spawn(
    process.execPath,
    ["scripts/run.mjs", "imports/manage/as-process.ts", "feeds", "tides"],
    { env, stdio: ["ignore", "ignore", "pipe"] },
  );
  let told = "";
  command.stderr.on("data", (text: Buffer) => (told += text.toString()));
  // "close" comes after the streams have ended, so `told` is complete by then. The values are the
  // exit code 1 and no signal.
  expect(await once(command, "close")).toEqual([1, null]);
  expect(told.trim().split("\n")).toEqual([expect.stringContaining("There is no data in")]);
  expect(readdirSync(folder)).toEqual([]);
});

// Giving a file to another user takes root's rights, so these cases run for root alone.
test.runIf(process.getuid?.() === 0).each(["manage", "start"])(
  "root, who gives the command %s, is told to do so as the user whose data it is",
  (name) => {
    const data = testFolder();
    writeFileSync(join(data, "store.db"), "");
    // The owner of the store file decides whom the advice names. `sudo` takes a number after "#",
    // so the id needs no user name on this system.
    chownSync(join(data, "store.db"), 1234, 1234);
    const { status, stderr } = spawnSync(process.execPath, [`scripts/${name}.mjs`, "--help"], {
      env: { ...process.env, DATA_DIR: data, SETTINGS: "/etc/settings.json" },
      timeout: 60_000,
    });
    // Both variables must be repeated in the advice, since `sudo` does not normally hand the
    // environment on.
    const advice = `sudo -u '#1234' env SETTINGS="/etc/settings.json" DATA_DIR="${data}" npm`;
    expect([status, String(stderr)]).toEqual([1, expect.stringContaining(advice)]);
  },
);
