#include "QVTable.h"

#include <algorithm>

Record insertDefaultKeys(const Value& table, const Record& defaults, bool overwrite) {
  Record main = table.as<Record>().value_or(Record());
  for (const auto& [key, value] : defaults.entries()) {
    const Value& present = main[key];
    if (present.isRecord() && value.isRecord()) {
      insertDefaultKeys(present, *value.as<Record>(), overwrite);
    } else if (present.isAbsent() || overwrite) {
      main.set(key, value);
    }
  }
  return main;
}

Record copy(const Record& source) {
  Record result;
  for (const auto& [key, value] : source.entries()) {
    const auto inner = value.as<Record>();
    result.set(key, inner ? Value(copy(*inner)) : value);
  }
  return result;
}

Record shallowcopy(const Record& source) {
  Record result;
  for (const auto& [key, value] : source.entries()) result.set(key, value);
  return result;
}

Record merge(Record target, const Record& source) {
  for (const auto& [key, value] : source.entries()) {
    const auto into = target[key].as<Record>(), from = value.as<Record>();
    if (into && from) {
      merge(*into, *from);
    } else {
      target.set(key, value);
    }
  }
  return target;
}

bool compare(const Record& a, const Record& b) {
  return std::ranges::all_of(b.entries(), [&](const auto& entry) {
    const Value &wanted = entry.second, &found = a[entry.first];
    if (wanted.isRecord()) return found.isRecord() && compare(*wanted.as<Record>(), *found.as<Record>());
    return found == wanted;
  });
}

bool equals(const Record& a, const Record& b) { return compare(a, b) && compare(b, a); }

std::optional<Key> search(const Record& record, const Value& value) {
  for (const auto& [key, held] : record.entries()) {
    if (held == value) return key;
  }
  return std::nullopt;
}

std::size_t instances(const Record& list, const Value& value) {
  return static_cast<std::size_t>(std::ranges::count(list.items(), value));
}

void swap(Record record, const Key& first, const Key& second) {
  const Value moved = record[first];
  record.set(first, record[second]);
  record.set(second, moved);
}

void concatArray(Record list, const Record& appended) {
  for (const Value& value : std::vector(appended.items())) list.append(value);
}

Record concatArrayCopy(const Record& first, const Record& second) {
  Record result = Record::list(first.items());
  concatArray(result, second);
  return result;
}

void unionArray(Record list, const Record& added) {
  for (const Value& value : std::vector(added.items())) {
    if (instances(list, value) == 0) list.append(value);
  }
}

bool comesBefore(const Value& first, const Value& second) {
  if (first.isNumber() && second.isNumber()) return first.get(0.0) < second.get(0.0);
  if (first.isText() && second.isText()) return first.get("") < second.get("");
  throw Error(std::string("attempt to compare ") + first.kind() + " with " + second.kind());
}

std::size_t partition(Record list, std::size_t left, std::size_t right, std::size_t pivotIndex,
                      const ValueOrder& order) {
  const Value pivot = list[pivotIndex];
  swap(list, pivotIndex, right);
  std::size_t stored = left;
  for (std::size_t i = left; i < right; ++i) {
    if (order(list[i], pivot)) swap(list, i, stored++);
  }
  swap(list, right, stored);
  return stored;
}

void quicksort(Record list, std::size_t left, std::optional<std::size_t> right, const ValueOrder& order) {
  std::size_t end = std::min(right.value_or(list.length()), list.length());
  while (left < end) {
    const std::size_t pivot = partition(list, left, end, left + (end - left) / 2, order);
    // The shorter side goes first, so that the calls never nest deeply.
    if (pivot - left < end - pivot) {
      quicksort(list, left, pivot - 1, order);
      left = pivot + 1;
    } else {
      quicksort(list, pivot + 1, end, order);
      end = pivot - 1;
    }
  }
}

void shuffle(Record list) {
  std::vector<Value> items = list.items();
  shuffle(items);
  for (std::size_t i = 0; i < items.size(); ++i) list.set(i + 1, items[i]);
}

Value sortElem(const Record& list) { return sortElem(list.items()); }
