#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Database.h"
#include "Handle.h"

// Objects kept as rows of a database, one class for each table:
//
//     struct Product : PersistentObject {
//       Attribute<std::int64_t> id;
//       Attribute<std::string> name;
//       Attribute<bool> consumable;
//     };
//
//     PersistentClass<Product> products("Product", {{"id", &Product::id, "INTEGER PRIMARY KEY"},
//                                                   {"name", &Product::name, "CHAR"},
//                                                   {"consumable", &Product::consumable, "CHAR"}});
//     products.establish_connection(QVDB->path);
//     products.createTable();
//     auto next = products.find_by(&Product::name, "kProductCoinsPack1");
//     if (Ref<Product> pack = next()) {
//       pack->consumable = true;
//       products.save(*pack);
//     }

/// Something that has to do with a database went wrong. It is printed with the calls that led there.
struct DatabaseError : Error {
  explicit DatabaseError(const std::string& message, DatabaseCode code = DatabaseCode::kError);
  const DatabaseCode code;
};

/// Given to an attribute, it empties the column.
struct NullValue {};
inline constexpr NullValue nullValue;

/// What an object holds of one column: a text, a number, a bool, a record (kept as JSON) or a `Value` of any kind.
/// An absent one is not written: the row keeps what it has.
template <class T>
class Attribute {
 public:
  Attribute() = default;
  Attribute(NullValue null) : content(null) {}
  template <std::convertible_to<T> Given>
  Attribute(Given&& content) : content(std::in_place_type<T>, std::forward<Given>(content)) {}

  explicit operator bool() const { return std::holds_alternative<T>(content); }
  const T& operator*() const { return std::get<T>(content); }
  const T* operator->() const { return &std::get<T>(content); }
  T value_or(T substitute) const { return *this ? **this : std::move(substitute); }
  bool isAbsent() const { return content.index() == 0; }

 private:
  std::variant<std::monostate, NullValue, T> content;
};

/// The base of an object that is a row, or will be one.
class PersistentObject : public Counted {
 private:
  template <class Object>
  friend class PersistentClass;
  template <class Owner, class Other, class Key>
  friend class HasMany;

  bool _db_exist = false;
  std::vector<std::function<void()>> pending;  ///< saves of other objects that wait for its own
};

/// The open databases of the program, one for each file, shared by all classes that are kept in it.
class PersistentLayer : public Counted {
 public:
  /// Called with "#" and each statement before it runs.
  std::function<void(const std::string& mark, const std::string& statement)> trace;

  /// Opens the file unless it is open; a missing one is made.
  Ref<Database> establish_connection(const std::string& path);
  /// Nothing when the file isn't open.
  Ref<Database> connection(const std::string& path) const;
  DatabaseCode close_connection(const std::string& path);

 private:
  std::map<std::string, Ref<Database>> connections;
};

inline constexpr Handle<PersistentLayer> Persistent{"qvenginelibrary.Trellis.Persistent"};

/// What rows have to meet. It goes into the statement as it stands, so it has to be fixed in the program.
struct Condition {
  Condition() = default;
  consteval Condition(const char* condition) : sql(condition) {}
  const char* sql = nullptr;
};

/// Which rows are meant: all, the one with a key, or those that meet a condition. Where keys are texts, it is a key.
class Selection {
 public:
  Selection() = default;
  consteval Selection(const char* keyOrCondition) : fixed(keyOrCondition) {}
  Selection(std::string key) : sought(std::move(key)) {}
  template <detail::PlainNumber N>
  Selection(N key) : sought(key) {}

  const char* keyOrCondition() const { return fixed; }
  const Value& key() const { return sought; }

 private:
  const char* fixed = nullptr;
  Value sought;
};

/// The rows that a statement yields, one for each call; nothing after the last.
class RecordRows {
 public:
  explicit RecordRows(Ref<Statement> prepared) : statement(std::move(prepared)) {}
  std::optional<Record> operator()();

 private:
  Ref<Statement> statement;
};

/// The part of a persistent class that doesn't depend on the objects.
class PersistentTable {
 public:
  struct Options {
    std::string table_name{};  ///< else the name, with "_" for "."; always in lower case
    std::string quote{};       ///< stands around the names in the statement that makes the table
  };

  const std::string name;
  const std::string table_name;

  /// The class is kept in this file from now on; closed, it opens again at its next use.
  Ref<Database> establish_connection(const std::string& path);
  /// Closes the file for all classes that are kept in it.
  DatabaseCode close_connection();
  Ref<Database> connection() const;

  /// Makes the table unless it is there, and adds the columns that an older one lacks.
  void createTable();
  /// Makes the table too, but what fails is only told by the first use of the table.
  DatabaseCode tryToCreateTable();

  // Values are bound to their places, never written into a statement. What fails raises an error.
  void execute(const std::string& sql);
  RecordRows nrows(const std::string& sql, Arguments values = {});
  std::int64_t getNumberOfRow(Condition condition = {});

 protected:
  struct ColumnFacts {
    std::string name, declaration;
    bool isNumber;
  };
  /// What is written to a column. An absent value is NULL.
  struct Written {
    std::string column;
    Value value;
  };

  PersistentTable(const std::string& name, Options options, std::vector<ColumnFacts> columns);
  /// Answers the key that the database gave to the row, if it did.
  std::optional<std::int64_t> insert(const std::vector<Written>& values);
  void update(const std::vector<Written>& values, const Value& key);
  void remove(const Value& key);
  /// The rows of the table that are meant.
  RecordRows select(const Selection& selection);
  RecordRows selectBy(const std::string& column, const Value& value);

 private:
  Ref<Database> openConnection();
  Ref<Statement> prepare(const std::string& sql, Arguments values);
  void run(const std::string& sql, Arguments values);

  const std::string quote;
  const std::vector<ColumnFacts> columns;  ///< the primary key first
  std::string path;
};

namespace detail {

inline void expect(bool condition, const std::string& message) {
  if (!condition) throw DatabaseError(message);
}

/// A bool is kept as "true" or "false", a record as its JSON text.
Value toColumn(const Value& value);

/// What a column gives for an attribute of type bool or record.
std::optional<bool> flagOf(const Value& column);
std::optional<Record> recordOf(const Value& column);

template <class T>
T fromColumn(const Value& value, const std::string& column) {
  std::optional<T> converted;
  if constexpr (std::same_as<T, bool>) {
    converted = flagOf(value);
  } else if constexpr (std::same_as<T, Record>) {
    converted = recordOf(value);
  } else {
    converted = value.as<T>();
  }
  expect(converted.has_value(), "the column " + column + " does not hold what its attribute expects");
  return *std::move(converted);
}

}  // namespace detail

/// Keeps the objects of one class as the rows of a table.
template <class Object>
class PersistentClass : public PersistentTable {
 public:
  /// Ties an attribute to its column; `declaration` is the column's type in SQL. The first one is the primary key: a
  /// number is given by the database, a text by whoever makes the object.
  struct Column {
    template <class Base, class T>
    Column(const char* column, Attribute<T> Base::*attribute, const char* declared)
        : name(column), declaration(declared), isNumber(detail::PlainNumber<T>) {
      Attribute<T> Object::*const own = attribute;
      member = own;
      write = [own](const Object& object) -> std::optional<Value> {
        const Attribute<T>& value = object.*own;
        if (value.isAbsent()) return std::nullopt;
        return value ? detail::toColumn(*value) : Value();
      };
      read = [own, column](Object& object, const Value& value) {
        if (!value.isAbsent()) object.*own = detail::fromColumn<T>(value, column);
      };
    }

    std::string name, declaration;
    bool isNumber;
    std::any member;
    std::function<std::optional<Value>(const Object&)> write;
    std::function<void(Object&, const Value&)> read;
  };

  /// The objects that a search finds, one for each call; nothing after the last.
  class Rows {
   public:
    Rows(const PersistentClass& owner, RecordRows found) : kind(&owner), records(std::move(found)) {}
    Ref<Object> operator()() {
      const std::optional<Record> record = records();
      return record ? kind->fromRow(*record) : nullptr;
    }

   private:
    const PersistentClass* kind;
    RecordRows records;
  };

  PersistentClass(std::string className, std::vector<Column> described, Options options = {})
      : PersistentTable(className, std::move(options), factsOf(described)), attributes(std::move(described)) {}

  Rows find(const Selection& selection = {}) { return Rows(*this, select(selection)); }
  template <class Base, class T>
  Rows find_by(Attribute<T> Base::*attribute, const std::type_identity_t<Attribute<T>>& value) {
    detail::expect(!value.isAbsent(), "Cannot find without a value");
    return Rows(*this, selectBy(columnOf(attribute), value ? detail::toColumn(*value) : Value()));
  }
  Rows find_by_sql(const std::string& sql, Arguments values = {}) { return Rows(*this, nrows(sql, values)); }

  /// Inserts a new object, and updates the row of one that was read or saved before. Answers its key.
  Value save(Object& object) {
    std::vector<Written> values;
    for (const Column& column : attributes) {
      if (std::optional<Value> value = column.write(object)) values.push_back({column.name, std::move(*value)});
    }
    if (object._db_exist) {
      update(values, keyOf(object));
    } else {
      if (const auto key = insert(values)) attributes.front().read(object, *key);
      object._db_exist = true;
    }
    for (const auto& saveOther : object.pending) saveOther();
    object.pending.clear();
    return keyOf(object);
  }
  /// The object itself stays; saving it again doesn't bring the row back.
  void delete_(const Object& object) { remove(keyOf(object)); }

  template <class Base, class T>
  const std::string& columnOf(Attribute<T> Base::*attribute) const {
    Attribute<T> Object::*const own = attribute;
    for (const Column& column : attributes) {
      const auto* member = std::any_cast<Attribute<T> Object::*>(&column.member);
      if (member && *member == own) return column.name;
    }
    throw DatabaseError(name + " keeps no such attribute");
  }
  template <class Key = Value>
  Key keyOf(const Object& object) const {
    const Column& key = attributes.front();
    return detail::fromColumn<Key>(key.write(object).value_or(Value()), key.name);
  }

 private:
  static std::vector<ColumnFacts> factsOf(const std::vector<Column>& columns) {
    std::vector<ColumnFacts> facts;
    for (const Column& column : columns) facts.push_back({column.name, column.declaration, column.isNumber});
    return facts;
  }
  Ref<Object> fromRow(const Record& row) const {
    auto object = make<Object>();
    for (const Column& column : attributes) column.read(*object, row[column.name]);
    object->_db_exist = true;
    return object;
  }

  std::vector<Column> attributes;
};

/// Ties objects of one class to an object of another, by its key, which they keep in an attribute.
template <class Object, class Other, class Key>
class HasOne {
 public:
  HasOne(PersistentClass<Other>& referred, Attribute<Key> Object::*kept) : others(&referred), foreignKey(kept) {}

  void set(Object& object, const Other& other) const { object.*foreignKey = others->template keyOf<Key>(other); }
  Ref<Other> get(const Object& object) const {
    const Attribute<Key>& key = object.*foreignKey;
    return key ? others->find(Selection(*key))() : nullptr;
  }

 private:
  PersistentClass<Other>* others;
  Attribute<Key> Object::*foreignKey;
};

/// The other direction: an object owns all those that keep its key.
template <class Owner, class Other, class Key>
class HasMany {
 public:
  HasMany(PersistentClass<Owner>& owning, PersistentClass<Other>& owned, Attribute<Key> Other::*kept)
      : owners(&owning), others(&owned), foreignKey(kept) {}

  /// They are saved with the next save of their owner.
  void set(Owner& owner, const std::vector<Ref<Other>>& elements) const {
    for (const Ref<Other>& element : elements) {
      owner.pending.push_back([link = *this, &owner, element] {
        element.get()->*link.foreignKey = link.owners->template keyOf<Key>(owner);
        link.others->save(*element);
      });
    }
  }
  std::vector<Ref<Other>> get(const Owner& owner) const {
    std::vector<Ref<Other>> elements;
    auto next = others->find_by(foreignKey, owners->template keyOf<Key>(owner));
    while (Ref<Other> element = next()) elements.push_back(std::move(element));
    return elements;
  }

 private:
  PersistentClass<Owner>* owners;
  PersistentClass<Other>* others;
  Attribute<Key> Other::*foreignKey;
};
