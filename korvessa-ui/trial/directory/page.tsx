/*
 * Lists ten thousand made-up people page by page, as if a server answered each request after a
 * short delay. Page holds how far the list has been opened; Directory gets that part of the people
 * and calls onScan when it wants more, which moves the end on and renders again.
 */
import { paginableConfigForProfilesList } from "korvessa-ui/components/paginable/helpers";
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { ListWrapper } from "korvessa-ui/components/shared/lists/wrapper";
import type { GroupItemProps } from "korvessa-ui/components/shared/tables/grouped/group";
import { GroupedTable } from "korvessa-ui/components/shared/tables/grouped/table";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import "korvessa-styles/base/index.css";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { useState } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";

/** A directory of ten thousand people whose pages arrive some time after they were asked for. */
const TOTAL = 10_000;
/**
 * The benchmark for this page keeps the same number in a constant of its own to count three pages,
 * so both have to change together.
 */
const LIMIT = 60;

type Person = Readonly<{ _id: string; lastName: string }>;

/**
 * The names are in order from the start: letters rise with the place and the number is padded to
 * five digits. Place 384 gives 26 * 384 / 10,000 = 0.998, still "a00384", and 385 gives 1.001, so
 * "b00385". The last place, 9,999, stays just under 26 and gets "z".
 */
const everybody = Array.from({ length: TOTAL }, (_, place): Person => {
  const letter = String.fromCodePoint(97 + Math.floor((26 * place) / TOTAL));
  return { _id: `person${place}`, lastName: `${letter}${String(place).padStart(5, "0")}` };
});

/**
 * The id has to be on the element itself, as the benchmark waits for it to appear in the document.
 */
const Card = ({ item, id, paginableRef }: GroupItemProps<Person>) => (
  <li id={id} className="flex-item" ref={paginableRef}>
    <div className="flexcard">{item?.lastName}</div>
  </li>
);

type Props = Readonly<{ profiles: readonly Person[]; isLoading: boolean; PaginableManager: Manager }>;

const Directory = paginable(paginableConfigForProfilesList)(
  ({ profiles, isLoading, PaginableManager }: Props) => (
    <PaginableManager.List component={ListListing}>
      <GroupedTable
        items={profiles}
        Item={Card}
        getGroup={({ lastName }) => lastName}
        isLoading={isLoading}
        PaginableManager={PaginableManager}
      />
    </PaginableManager.List>
  ),
);

function Page() {
  const [{ skip, end }, setOpen] = useState({ skip: 0, end: LIMIT });
  // The updater works on the latest state, so requests that overlap during the 5 ms do not undo
  // each other. end never shrinks: with 180 people open, a request for skip 0 leaves it at 180,
  // while one for skip 180 raises it to 240.
  const open = ({ skip: next = 0 }: Readonly<{ skip?: number | undefined }>): void =>
    void setTimeout(() => setOpen((last) => ({ skip: next, end: Math.max(last.end, next + LIMIT) })), 5);
  // The slice starts at 0 and not at skip, so people already loaded stay in the list when an
  // earlier page is asked for. Past the total, slice simply stops at the last person.
  return (
    <div className="flexlist">
      <div>
        <ListWrapper>
          <Directory
            profiles={everybody.slice(0, end)}
            filterCount={TOTAL}
            filterId="everybody"
            limit={LIMIT}
            skip={skip}
            isLoading={false}
            onScan={open}
          />
        </ListWrapper>
      </div>
    </div>
  );
}

const root = document.body.appendChild(document.createElement("div"));
// No messages are passed in, and the empty onError keeps react-intl from reporting each missing
// text to the console.
createRoot(root).render(
  <IntlProvider locale="en" onError={() => {}}>
    <Page />
  </IntlProvider>,
);
