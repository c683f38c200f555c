/**
 * Joins a list that was typed with the one that is stored now. `earlier` is what else may have been stored of mine: the
 * list as it was opened, and as it was sent without an answer. What all of my versions hold, only others can have taken
 * off; what none holds, only others can have added. The rest is as it was typed.
 *
 * Entries are told apart by their content, or by another name. Those of one name are counted.
 */
export function mergeLists<Entry>(
  stored: readonly Entry[],
  typed: readonly Entry[],
  earlier: readonly (readonly Entry[])[],
  contentOf: (entry: Entry) => string,
  nameOf = contentOf,
): Entry[] {
  const [latest, mine] = [byName(stored, nameOf), byName(typed, nameOf)];
  const versions = [mine, ...earlier.map((list) => byName(list, nameOf))];
  const joined = Array.from(new Map([...latest, ...mine]).keys(), (name) => {
    const [theirs, own] = [latest.get(name), mine.get(name)];
    const contents = versions.map((list) => list.get(name)).map((entry) => entry !== undefined && contentOf(entry));
    const isStored = theirs !== undefined && own !== undefined && contentOf(theirs) === contentOf(own);
    return isStored || new Set(contents).size === 1 ? theirs : own;
  });
  return joined.filter((entry) => entry !== undefined);
}

/** Equal names are numbered. */
export function byName<Entry>(list: readonly Entry[], nameOf: (entry: Entry) => string): Map<string, Entry> {
  const times = new Map<string, number>();
  return new Map(
    list.map((entry) => {
      const name = nameOf(entry);
      const time = (times.get(name) ?? 0) + 1;
      times.set(name, time);
      return [`${name} ${time}`, entry];
    }),
  );
}
