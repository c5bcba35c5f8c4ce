-- Searches find words in any order, without accents, and numbers with or without their signs.

/* What searches look through. `searchableText` in the app does the same for rows that are at hand. */
create function private.search_text(p_text text) returns text language sql immutable parallel safe as $$
  select regexp_replace(
    translate(
      lower(regexp_replace(normalize(p_text, NFD), '[\u0300-\u036f]', '', 'g')),
      '-./()+''"*%_\', ''),
    '(\d) (?=[a-z]|\d[\d ]{3})', '\1', 'g')
$$;

/* For `like all`: one pattern a word, none for an empty search. No sign with a meaning of its own is left in them. */
create function private.search_patterns(p_search text) returns text[] language sql immutable parallel safe as $$
  select coalesce(array_agg('%' || word || '%'), '{}')
  from (select private.search_text(part) as word from regexp_split_to_table(p_search, '\s+') part) words
  where word <> ''
$$;

/*
 * Gives a table the column `busca`, kept by the database itself, with the text of the named columns. It has no
 * index: row security comes before any `like`, so that none would be used, and one company's rows are soon read.
 */
create procedure private.make_searchable(p_table regclass, variadic p_columns text[]) language plpgsql as $$
begin
  execute format(
    'alter table %s add column busca text not null generated always as (private.search_text(%s)) stored',
    p_table,
    (select string_agg(format('coalesce(%I::text, '''')', name), ' || chr(10) || ' order by place)
     from unnest(p_columns) with ordinality columns (name, place)));
end $$;
