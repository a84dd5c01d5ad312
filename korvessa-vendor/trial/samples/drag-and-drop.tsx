/*
 * Draws a list of two entries that can be put in another order by dragging. The ids in state are
 * the order itself: the context, the items and the drop handler all work from them.
 */
import { DndContext } from "korvessa-vendor/dnd-kit";
import { SortableContext, arrayMove, useSortable } from "korvessa-vendor/dnd-kit/sortable";
import { useState } from "korvessa-vendor/react";

function Item({ id }: { id: string }) {
  const { attributes, listeners, setNodeRef } = useSortable({ id });
  return (
    <li ref={setNodeRef} {...attributes} {...listeners}>
      {id}
    </li>
  );
}

export default function Sortable() {
  const [ids, setIds] = useState(["one", "two"]);
  return (
    <DndContext
      onDragEnd={({ active, over }) => {
        // Dropped outside any entry, "over" is null and the order stays. Dragging "one" onto "two"
        // moves index 0 to 1 and gives "two", "one".
        if (over) setIds(arrayMove(ids, ids.indexOf(String(active.id)), ids.indexOf(String(over.id))));
      }}
    >
      <SortableContext items={ids}>
        <ul>
          {ids.map((id) => (
            <Item key={id} id={id} />
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  );
}
