#include "QVTableProxy.h"

#include "Console.h"
#include "QVConfiguration.h"

TableProxy::TableProxy(Record keysOf, Lookup valueOf) : source(std::move(keysOf)), lookup(std::move(valueOf)) {}

Ref<TableProxy> TableProxy::newReadOnly(const Record& source) {
  return make<TableProxy>(source, [source](const Key& key) -> Value {
    const Value& value = source[key];
    const auto inner = value.as<Record>();
    return inner ? Value(newReadOnly(*inner)) : value;
  });
}

std::vector<Key> TableProxy::keys() const {
  std::vector<Key> found;
  for (const auto& entry : source.entries()) found.push_back(entry.first);
  return found;
}

void TableProxy::set(const Key& key, const Value&) const {
  if (!configQV->debug) return;
  app().console.print("WARNING : QVTableProxy : trying to modify a read-only table at key", key.toText(), ".");
}
