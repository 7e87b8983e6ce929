#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/fieldname.h"
#include "core/value.h"

namespace google::protobuf {
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

namespace qv {

class Field;

// A message of one of the packages in data/schema, such as "up" or "down". Fields are read and written by
// name. A field that was never set is absent: it reads as 0, "" or an empty record, and reading it does not
// set it.
//
// The compiler refuses a name that no message has. One that another message has, or that is made at run time
// and asked for with `at`, throws an error that says so.
//
// A Message is a handle. Copies, and the records inside a message, share one content; `copy` makes a new one.
class Message {
 public:
  // A new message, as in Message("up", "enter_stage"). The first use of a package compiles its schema.
  Message(std::string_view package, std::string_view type);

  // The message that the bytes hold, or nothing when they are no such message. Fields that the schema does
  // not know stay in it, unseen: a newer version has stored them, and finds them again.
  static std::optional<Message> parse(std::string_view package, std::string_view type,
                                      std::string_view bytes);
  // The same for what another program sends, without the fields that the schema does not know.
  static std::optional<Message> receive(std::string_view package, std::string_view type,
                                        std::string_view bytes);

  Field operator[](FieldName field);
  const Field operator[](FieldName field) const;
  Field at(std::string_view field);
  const Field at(std::string_view field) const;

  // True when the schema has the field at all, and the names of all that it has.
  bool knows(std::string_view field) const;
  std::vector<std::string> knownNames() const;
  // True when the field is set; a list is set when it has an entry.
  bool has(FieldName field) const;
  void clear(FieldName field);
  void clear(FieldNames fields);

  // Sets the fields that the table names, lists and records with all that they hold.
  void set(const Value& fields);
  // The fields that are set, by name.
  Value value() const;
  // Their names, in the order of the schema's numbers.
  std::vector<std::string> fieldNames() const;

  // Shows itself and every record that is set in it, however deep.
  void eachRecord(const std::function<void(Message& record)>& see);

  // The name of its type, such as "enter_stage".
  std::string type() const;

  // The bytes of the message: fields in the order of their numbers, so equal messages give equal bytes.
  std::string serialize() const;

  Message copy() const;
  // Takes over the whole content of another message of the same type.
  void assign(const Message& other);

 private:
  friend class Field;
  explicit Message(std::shared_ptr<google::protobuf::Message> content) : content(std::move(content)) {}

  std::shared_ptr<google::protobuf::Message> content;
};

// One field of a message: msg["_amount"] = 3, msg["_user"]["_name"].text(), msg["_items"].add(word). Writing
// a field of a record that is absent sets the record, too.
class Field {
 public:
  Field(const Field&) = default;
  // Copies what the other field holds.
  void operator=(const Field& other) { *this = other.value(); }

  bool present() const;
  void clear();

  // What the field holds, or the fallback when it is absent. Throws when it is of another kind.
  std::int64_t integer(std::int64_t fallback = 0) const;
  double number(double fallback = 0) const;
  // What the schema calls an int32: amounts, levels, ids of tables.
  int int32(int fallback = 0) const { return static_cast<int>(integer(fallback)); }
  bool flag(bool fallback = false) const { return integer(fallback) != 0; }
  std::string text(std::string_view fallback = "") const;
  Value value() const;
  bool operator==(std::string_view text) const { return present() && this->text() == text; }

  void operator=(std::integral auto number) { setInteger(static_cast<std::int64_t>(number)); }
  void operator=(double number);
  void operator=(std::string_view text);
  void operator=(const std::string& text) { *this = std::string_view(text); }
  void operator=(const char* text) { *this = std::string_view(text); }
  void operator=(const std::vector<std::int64_t>& numbers);
  // A record, or a whole list of them or of plain values, is copied.
  void operator=(const Message& record);
  void operator=(const Value& value);

  // A field of the record that this field holds.
  Field operator[](FieldName field) { return at(field); }
  const Field operator[](FieldName field) const { return at(field); }
  Field at(std::string_view field);
  const Field at(std::string_view field) const;
  // The record itself; an absent one reads as empty and is not part of the message.
  Message record() const;
  // The record itself, set when it was absent.
  Message makeRecord();

  // Lists: the number of entries, an entry counted from 0, all of them, and a new one at the end.
  size_t size() const;
  std::vector<Message> records() const;
  std::vector<std::int64_t> integers() const;
  std::vector<std::string> texts() const;
  Message add();
  void add(const Message& record);
  void add(const Value& value);
  // Removes the records for which the condition holds, asked once for each. The others keep their order, and
  // whoever holds one of them still does. A removed record stays as it is for its holder, apart from the
  // message; its memory goes with the whole of it.
  void removeIf(const std::function<bool(const Message& record)>& condition);
  // Removes the first records when there are more.
  void keepLast(size_t most);

 private:
  friend class Message;
  Field(std::shared_ptr<google::protobuf::Message> holder, std::string_view name);

  void setInteger(std::int64_t number);
  google::protobuf::Message& writable();
  [[noreturn]] void refuse(std::string_view use) const;

  std::shared_ptr<google::protobuf::Message> holder;
  // The absent records between the holder and the field, which writing sets.
  std::vector<const google::protobuf::FieldDescriptor*> missing;
  const google::protobuf::FieldDescriptor* descriptor = nullptr;
};

inline Field Message::operator[](FieldName field) {
  return at(field);
}
inline const Field Message::operator[](FieldName field) const {
  return at(field);
}

// An empty request of that type, and an empty record of the package "down".
Message upmsg(std::string_view type);
Message downmsg(std::string_view type);

}  // namespace qv
