/*
 * Reads and writes protobuf messages by field name, with types that are compiled from schema files
 * while the program runs. Schemas compiles a package on first use and makes empty messages of its
 * types; Message and Field then work on them through protobuf's reflection. Handles share
 * ownership of the outermost message, even when they point at a record deep inside it. A Field
 * below an absent record remembers the steps that lead to it, and writable() creates them when
 * something is written. Mistakes in names, kinds or ranges are thrown as std::runtime_error.
 */
#include "core/message.h"

#include <google/protobuf/compiler/parser.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <mutex>
#include <stdexcept>

#include "host/files.h"

namespace qv {

namespace {

namespace protobuf = google::protobuf;
using protobuf::FieldDescriptor;

// Keeps the first mistake of a schema, with the line where it stands; the others often follow from it.
class SchemaErrors : public protobuf::io::ErrorCollector, public protobuf::DescriptorPool::ErrorCollector {
 public:
  void RecordError(int line, int column, std::string_view message) {
    keep(std::to_string(line + 1) + ":" + std::to_string(column + 1), message);
  }
  void RecordError(std::string_view, std::string_view element, const protobuf::Message*, ErrorLocation,
                   std::string_view message) {
    keep(" " + std::string(element), message);
  }
  // What versions of the library before 22 call in their place.
  void AddError(int line, int column, const std::string& message) { RecordError(line, column, message); }
  void AddError(const std::string& file, const std::string& element, const protobuf::Message* descriptor,
                ErrorLocation location, const std::string& message) {
    RecordError(file, element, descriptor, location, message);
  }
  std::string text;

 private:
  void keep(const std::string& place, std::string_view message) {
    if (text.empty()) text = place + ": " + std::string(message);
  }
};

// Ends a message, and with it the records that were removed from it: somebody may have held them until now.
struct Ending {
  void operator()(protobuf::Message* whole) const { delete whole; }
  // Filled by Field::removeIf. The list belongs to the deleter, so it goes only after the whole
  // message has been deleted.
  std::vector<std::unique_ptr<protobuf::Message>> removed;
};

// Every message that stands alone must be made here: removeIf looks for an Ending in the control
// block of its holder.
std::shared_ptr<protobuf::Message> own(protobuf::Message* fresh) {
  return {fresh, Ending()};
}

// The packages of messages that were used so far, compiled. They live as long as the process, as every
// message points into them.
class Schemas {
 public:
  // The log handler is global to the library, so this silences it for the whole process and not
  // just for these schemas.
  Schemas() {
#if GOOGLE_PROTOBUF_VERSION < 4022000
    // Peers may send texts that are none; these versions of the library would write a line about each.
    protobuf::SetLogHandler(nullptr);
#endif
  }

  // The lock covers lookup, compiling and the making of the prototype, as pool and factory are
  // shared by all callers. compile runs under it and calls itself, so it must not lock again.
  std::shared_ptr<protobuf::Message> create(const std::string& package, const std::string& type) {
    std::lock_guard lock(mutex);
    const protobuf::Descriptor* found = find(package, type);
    if (!found) {
      compile(package + ".proto");
      found = find(package, type);
    }
    if (!found) throw std::runtime_error("no message type " + package + "." + type);
    return own(factory.GetPrototype(found)->New());
  }

 private:
  // For "up" and "enter_stage" this tries "up.enter_stage" first and then plain "enter_stage", so
  // a package's own type wins over a shared one of the same name.
  const protobuf::Descriptor* find(const std::string& package, const std::string& type) const {
    if (const auto* own = pool.FindMessageTypeByName(package + "." + type)) return own;
    return pool.FindMessageTypeByName(type);  // a record that packages share
  }

  // Compiles a file of the schema and those that it imports, unless that is done.
  void compile(const std::string& name) {
    if (pool.FindFileByName(name)) return;
    const std::optional<std::string> source = host::KorvaxGetFileData("schema/" + name);
    if (!source) throw std::runtime_error("no message schema " + name);
    SchemaErrors errors;
    // The stream reads from the source without copying it, so the source has to outlive the
    // parsing.
    protobuf::io::ArrayInputStream input(source->data(), static_cast<int>(source->size()));
    protobuf::io::Tokenizer tokenizer(&input, &errors);
    protobuf::compiler::Parser parser;
    parser.RecordErrorsTo(&errors);
    protobuf::FileDescriptorProto file;
    // The parser does not set the name itself. FindFileByName and the imports of other files go by
    // it.
    file.set_name(name);
    const bool parsed = parser.Parse(&tokenizer, &file);
    // The pool can build a file only when those it imports are already in it. A file that several
    // others import is built once, as the check at the top returns early.
    for (const std::string& import : file.dependency()) compile(import);
    if (!parsed || !pool.BuildFileCollectingErrors(file, &errors)) {
      throw std::runtime_error("schema/" + name + ":" + errors.text);
    }
  }

  std::mutex mutex;
  protobuf::DescriptorPool pool;
  protobuf::DynamicMessageFactory factory;
};

std::shared_ptr<protobuf::Message> createContent(std::string_view package, std::string_view type) {
  // The object is never deleted, so messages held by other statics can still be freed while the
  // program ends.
  static auto& schemas = *new Schemas;
  return schemas.create(std::string(package), std::string(type));
}

// A record inside a message, kept alive by the whole of it.
std::shared_ptr<protobuf::Message> inside(const std::shared_ptr<protobuf::Message>& whole,
                                          const protobuf::Message& part) {
  // The pointer shares the control block of the whole but points at the part. Holding a record
  // therefore keeps its entire message alive, and the Ending of the whole can be reached from the
  // record.
  return {whole, const_cast<protobuf::Message*>(&part)};
}

// Makes a record that belongs to no message. The holder serves only to reach the factory, so it
// need not be the message that has the field; Field::at relies on this for records several steps
// deep.
std::shared_ptr<protobuf::Message> emptyRecord(const protobuf::Message& holder,
                                               const FieldDescriptor* field) {
  return own(holder.GetReflection()->GetMessageFactory()->GetPrototype(field->message_type())->New());
}

[[noreturn]] void reject(const FieldDescriptor* field, const std::string& why) {
  throw std::runtime_error("the field " + std::string(field->full_name()) + " " + why);
}

bool isRecord(const FieldDescriptor* field) {
  return field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
}

// Protobuf treats HasField on a repeated field as a fatal misuse, so a list is judged by its size.
bool isPresent(const protobuf::Message& message, const FieldDescriptor* field) {
  const protobuf::Reflection* reflection = message.GetReflection();
  return field->is_repeated() ? reflection->FieldSize(message, field) > 0
                              : reflection->HasField(message, field);
}

// The whole number as the field's own kind holds it. Packed words come signed and are stored unsigned.
template <typename Integer>
Integer fitting(std::int64_t number, const FieldDescriptor* field) {
  // A uint32 field also takes -2147483648 to -1 and stores the same 32 bits: -1 becomes
  // 4294967295. Anything lower, or above 4294967295, is rejected.
  bool packedWord = std::is_same_v<Integer, std::uint32_t> && number < 0 &&
                    number >= std::numeric_limits<std::int32_t>::min();
  if (!packedWord && !std::in_range<Integer>(number)) reject(field, "cannot hold " + std::to_string(number));
  return static_cast<Integer>(number);
}

// One plain value of a field or, with an index, of a list.
Value readPlain(const protobuf::Message& message, const FieldDescriptor* field, int index = -1) {
  const protobuf::Reflection* reflection = message.GetReflection();
  // Each kind has one getter for a single field and one for a list entry; a negative index chooses
  // the first.
  auto pick = [&](auto single, auto repeated) {
    return index < 0 ? (reflection->*single)(message, field) : (reflection->*repeated)(message, field, index);
  };
  using Reflection = protobuf::Reflection;
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return pick(&Reflection::GetInt32, &Reflection::GetRepeatedInt32);
    case FieldDescriptor::CPPTYPE_UINT32:
      return pick(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32);
    case FieldDescriptor::CPPTYPE_INT64:
      return pick(&Reflection::GetInt64, &Reflection::GetRepeatedInt64);
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return pick(&Reflection::GetDouble, &Reflection::GetRepeatedDouble);
    case FieldDescriptor::CPPTYPE_BOOL:
      return pick(&Reflection::GetBool, &Reflection::GetRepeatedBool);
    case FieldDescriptor::CPPTYPE_STRING:
      return pick(&Reflection::GetString, &Reflection::GetRepeatedString);
    default:
      reject(field, "is no plain value");
  }
}

// Writes a plain value into a field, or adds it to a list.
void writePlain(protobuf::Message& message, const FieldDescriptor* field, const Value& value) {
  const protobuf::Reflection* reflection = message.GetReflection();
  auto put = [&](auto single, auto repeated, auto content) {
    if (field->is_repeated()) {
      (reflection->*repeated)(&message, field, content);
    } else {
      (reflection->*single)(&message, field, content);
    }
  };
  using Reflection = protobuf::Reflection;
  bool isText = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
  bool isFlag = value.kind() == Value::Kind::Flag;
  // A text field takes only text. The other kinds take a number or a flag, which counts as 1 or 0.
  if (isText ? !value.isText() : !value.isNumber() && !isFlag) reject(field, "cannot hold " + textOf(value));
  double number = isFlag ? value.flag() : value.number();
  // The bound lies below 2^63, about 9.22e18, so the cast to int64 that follows is always defined.
  // It holds for double fields as well, which therefore refuse infinities, NaN and 1e19.
  if (!isText && (!std::isfinite(number) || std::abs(number) > 9e18))
    reject(field, "cannot hold " + textOf(value));
  // The cast drops the fraction: 2.9 is stored as 2 in a field of whole numbers.
  auto whole = static_cast<std::int64_t>(number);
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return put(&Reflection::SetInt32, &Reflection::AddInt32, fitting<std::int32_t>(whole, field));
    case FieldDescriptor::CPPTYPE_UINT32:
      return put(&Reflection::SetUInt32, &Reflection::AddUInt32, fitting<std::uint32_t>(whole, field));
    case FieldDescriptor::CPPTYPE_INT64:
      return put(&Reflection::SetInt64, &Reflection::AddInt64, whole);
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return put(&Reflection::SetDouble, &Reflection::AddDouble, number);
    case FieldDescriptor::CPPTYPE_BOOL:
      return put(&Reflection::SetBool, &Reflection::AddBool, number != 0);
    case FieldDescriptor::CPPTYPE_STRING:
      return field->is_repeated() ? reflection->AddString(&message, field, value.text())
                                  : reflection->SetString(&message, field, value.text());
    default:
      reject(field, "is no plain value");
  }
}

}  // namespace

// Messages

Message::Message(std::string_view package, std::string_view type) : content(createContent(package, type)) {}

std::optional<Message> Message::parse(std::string_view package, std::string_view type,
                                      std::string_view bytes) {
  Message message(package, type);
  // Broken bytes give nothing, whereas an unknown type has already thrown in the constructor.
  // Empty bytes are a valid message with no field set.
  if (!message.content->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) return std::nullopt;
  return message;
}

std::optional<Message> Message::receive(std::string_view package, std::string_view type,
                                        std::string_view bytes) {
  std::optional<Message> message = parse(package, type, bytes);
  if (message) message->content->DiscardUnknownFields();
  return message;
}

Field Message::at(std::string_view field) {
  return {content, field};
}
const Field Message::at(std::string_view field) const {
  return {content, field};
}

bool Message::knows(std::string_view field) const {
  return content->GetDescriptor()->FindFieldByName(std::string(field)) != nullptr;
}

// These come in the order of declaration, set or not, unlike fieldNames, which gives the set ones
// by number.
std::vector<std::string> Message::knownNames() const {
  const google::protobuf::Descriptor* type = content->GetDescriptor();
  std::vector<std::string> names;
  for (int i = 0; i < type->field_count(); ++i) names.emplace_back(type->field(i)->name());
  return names;
}

bool Message::has(FieldName field) const {
  return at(field).present();
}

void Message::clear(FieldName field) {
  at(field).clear();
}

void Message::clear(FieldNames fields) {
  for (const FieldName field : fields) clear(field);
}

// Fields that the table does not name keep their content. A named one is replaced as a whole, and
// a nil value clears it. When an entry throws, those before it stay written.
void Message::set(const Value& fields) {
  for (const Value::Entry& entry : fields.entries()) at(entry.key.text()) = entry.value;
}

Value Message::value() const {
  Value table = Value::table();
  for (const std::string& name : fieldNames()) table.set(name, at(name).value());
  return table;
}

std::vector<std::string> Message::fieldNames() const {
  std::vector<const FieldDescriptor*> fields;
  content->GetReflection()->ListFields(*content, &fields);
  std::vector<std::string> names;
  for (const FieldDescriptor* field : fields) names.emplace_back(field->name());
  return names;
}

void Message::eachRecord(const std::function<void(Message& record)>& see) {
  // The record is shown before its fields are listed, so records that the function adds to it are
  // visited as well.
  see(*this);
  for (const std::string& name : fieldNames()) {
    const Field field = at(name);
    if (!isRecord(field.descriptor)) continue;
    for (Message& record : field.descriptor->is_repeated() ? field.records() : std::vector{field.record()})
      record.eachRecord(see);
  }
}

std::string Message::type() const {
  return std::string(content->GetDescriptor()->name());
}

std::string Message::serialize() const {
  // Partial, since no schema has required fields for which the whole would be searched.
  return content->SerializePartialAsString();
}

// The copy has a control block of its own, so the copy of an inner record does not keep the outer
// message alive.
Message Message::copy() const {
  std::shared_ptr<protobuf::Message> other = own(content->New());
  other->CopyFrom(*content);
  return Message(other);
}

void Message::assign(const Message& other) {
  // Comparing the pointers is enough, because all types come from the one pool.
  if (content->GetDescriptor() != other.content->GetDescriptor()) {
    throw std::runtime_error("a " + type() + " is no " + other.type());
  }
  // The content is overwritten in place, so every handle to this message sees the new fields.
  content->CopyFrom(*other.content);
}

// Fields

Field::Field(std::shared_ptr<protobuf::Message> holder, std::string_view name) : holder(std::move(holder)) {
  // The parameter of the same name was moved from and is empty by now, so the member has to be
  // named through this.
  const protobuf::Descriptor* type = this->holder->GetDescriptor();
  descriptor = type->FindFieldByName(std::string(name));
  if (!descriptor) {
    throw std::runtime_error("the message " + std::string(type->full_name()) + " has no field " +
                             std::string(name));
  }
}

void Field::refuse(std::string_view use) const {
  reject(descriptor, "is no " + std::string(use));
}

bool Field::present() const {
  // The order matters: while steps are missing, the descriptor belongs to a deeper type than the
  // holder's, and protobuf's reflection must not be asked about it.
  return missing.empty() && isPresent(*holder, descriptor);
}

std::int64_t Field::integer(std::int64_t fallback) const {
  if (descriptor->is_repeated() || isRecord(descriptor)) refuse("number");
  if (!present()) return fallback;
  // An int64 is read directly, since number() goes through a double, which is exact for whole
  // numbers only up to 2^53: 9007199254740993 would come back as 9007199254740992.
  if (descriptor->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
    return holder->GetReflection()->GetInt64(*holder, descriptor);
  }
  return static_cast<std::int64_t>(number());
}

double Field::number(double fallback) const {
  if (descriptor->is_repeated() || isRecord(descriptor)) refuse("number");
  if (!present()) return fallback;
  Value value = readPlain(*holder, descriptor);
  if (value.isText()) refuse("number");
  return value.isNumber() ? value.number() : value.flag();
}

std::string Field::text(std::string_view fallback) const {
  // The kind is checked before the presence, so asking a field of another kind for text throws
  // even when it is absent.
  if (descriptor->is_repeated() || descriptor->cpp_type() != FieldDescriptor::CPPTYPE_STRING) refuse("text");
  return present() ? holder->GetReflection()->GetString(*holder, descriptor) : std::string(fallback);
}

Value Field::value() const {
  // An empty list counts as absent and leaves here, too, rather than as a list without entries.
  if (!present()) return nullptr;
  if (!descriptor->is_repeated())
    return isRecord(descriptor) ? record().value() : readPlain(*holder, descriptor);
  Value list = Value::list();
  if (isRecord(descriptor)) {
    for (const Message& entry : records()) list.append(entry.value());
  } else {
    for (size_t i = 0; i < size(); ++i) list.append(readPlain(*holder, descriptor, static_cast<int>(i)));
  }
  return list;
}

// Creates the absent records on the way and moves the holder into the innermost. For
// msg["_user"]["_name"] without a user, missing holds the step _user; afterwards the holder is
// that record inside msg. If the record was set in the meantime, MutableMessage returns the
// existing one. Everything that writes has to come through here before it uses the holder with the
// descriptor.
protobuf::Message& Field::writable() {
  for (const FieldDescriptor* step : missing) {
    holder = inside(holder, *holder->GetReflection()->MutableMessage(holder.get(), step));
  }
  missing.clear();
  return *holder;
}

void Field::clear() {
  // Below an absent record there is nothing to clear, and clearing must not create the record.
  if (missing.empty()) holder->GetReflection()->ClearField(holder.get(), descriptor);
}

void Field::setInteger(std::int64_t number) {
  if (descriptor->is_repeated()) refuse("single value");
  if (descriptor->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
    // writable() may replace the holder. It runs before holder.get(), as C++17 evaluates the
    // called expression ahead of its arguments.
    writable().GetReflection()->SetInt64(holder.get(), descriptor, number);
  } else {
    writePlain(writable(), descriptor, number);
  }
}

void Field::operator=(double number) {
  if (descriptor->is_repeated()) refuse("single value");
  writePlain(writable(), descriptor, number);
}

void Field::operator=(std::string_view text) {
  if (descriptor->is_repeated()) refuse("single value");
  writePlain(writable(), descriptor, text);
}

void Field::operator=(const std::vector<std::int64_t>& numbers) {
  if (!descriptor->is_repeated()) refuse("list");
  protobuf::Message& message = writable();
  // The numbers replace the list and are not appended to it. With no numbers the field ends up
  // absent, though the records around it are set.
  message.GetReflection()->ClearField(&message, descriptor);
  for (std::int64_t number : numbers) writePlain(message, descriptor, number);
}

void Field::operator=(const Message& record) {
  if (descriptor->is_repeated()) refuse("single record");
  Message target = makeRecord();
  if (target.content->GetDescriptor() != record.content->GetDescriptor()) refuse(record.type());
  target.content->CopyFrom(*record.content);
}

void Field::operator=(const Value& value) {
  protobuf::Message& message = writable();
  // Clearing first means that nothing of the old content is mixed in: a list of three that is
  // given two entries has two. For nil this is all that happens to the field.
  message.GetReflection()->ClearField(&message, descriptor);
  if (value.isNil()) return;
  if (descriptor->is_repeated()) {
    for (const Value::Entry& entry : value.entries()) add(entry.value);
  } else if (isRecord(descriptor)) {
    makeRecord().set(value);
  } else {
    writePlain(message, descriptor, value);
  }
}

Field Field::at(std::string_view field) {
  if (descriptor->is_repeated() || !isRecord(descriptor)) refuse("record");
  // The record exists, so the new field can stand directly on it, with no steps missing.
  if (present()) return {record().content, field};
  // The constructor needs a message of the right type to find the descriptor, so it gets an empty
  // one. Then the real holder takes its place, and this field joins the missing steps: when both a
  // and b are absent, a.b.c ends with the steps a and b.
  Field inner(emptyRecord(*holder, descriptor), field);
  inner.holder = holder;
  inner.missing = missing;
  inner.missing.push_back(descriptor);
  return inner;
}

const Field Field::at(std::string_view field) const {
  // Casting const away is harmless here, as the other at changes nothing in this field.
  return const_cast<Field&>(*this).at(field);
}

Message Field::record() const {
  if (descriptor->is_repeated() || !isRecord(descriptor)) refuse("record");
  // For an absent record GetMessage would return the default instance that all messages of the
  // type share. A handle to it could be written through, so a separate empty record is handed out.
  if (!present()) return Message(emptyRecord(*holder, descriptor));
  return Message(inside(holder, holder->GetReflection()->GetMessage(*holder, descriptor)));
}

Message Field::makeRecord() {
  if (descriptor->is_repeated() || !isRecord(descriptor)) refuse("record");
  protobuf::Message& message = writable();
  return Message(inside(holder, *message.GetReflection()->MutableMessage(&message, descriptor)));
}

size_t Field::size() const {
  if (!descriptor->is_repeated()) refuse("list");
  return missing.empty() ? static_cast<size_t>(holder->GetReflection()->FieldSize(*holder, descriptor)) : 0;
}

// The entries are handles into the message, not copies: changing one changes the list.
std::vector<Message> Field::records() const {
  if (!isRecord(descriptor)) refuse("list of records");
  std::vector<Message> all;
  for (size_t i = 0; i < size(); ++i) {
    const protobuf::Message& entry =
        holder->GetReflection()->GetRepeatedMessage(*holder, descriptor, static_cast<int>(i));
    all.push_back(Message(inside(holder, entry)));
  }
  return all;
}

std::vector<std::int64_t> Field::integers() const {
  std::vector<std::int64_t> all;
  for (size_t i = 0; i < size(); ++i) {
    Value entry = readPlain(*holder, descriptor, static_cast<int>(i));
    if (!entry.isNumber()) refuse("list of numbers");
    all.push_back(static_cast<std::int64_t>(entry.number()));
  }
  return all;
}

std::vector<std::string> Field::texts() const {
  std::vector<std::string> all;
  for (size_t i = 0; i < size(); ++i) {
    Value entry = readPlain(*holder, descriptor, static_cast<int>(i));
    if (!entry.isText()) refuse("list of texts");
    all.push_back(entry.text());
  }
  return all;
}

Message Field::add() {
  if (!descriptor->is_repeated() || !isRecord(descriptor)) refuse("list of records");
  protobuf::Message& message = writable();
  return Message(inside(holder, *message.GetReflection()->AddMessage(&message, descriptor)));
}

void Field::add(const Message& record) {
  // Only a record of the wrong type is refused here. When the field holds no records at all, the
  // add() below refuses.
  if (isRecord(descriptor) && record.content->GetDescriptor() != descriptor->message_type()) {
    refuse("list of " + record.type());
  }
  add().content->CopyFrom(*record.content);
}

void Field::add(const Value& value) {
  if (!descriptor->is_repeated()) refuse("list");
  if (isRecord(descriptor)) {
    add().set(value);
  } else {
    writePlain(writable(), descriptor, value);
  }
}

void Field::removeIf(const std::function<bool(const Message& record)>& condition) {
  std::vector<bool> stays;
  // All answers are collected before anything moves, so the condition sees the list in its
  // original order.
  for (const Message& record : records()) stays.push_back(!condition(record));
  const protobuf::Reflection* reflection = holder->GetReflection();
  int kept = 0;
  for (size_t i = 0; i < stays.size(); ++i) {
    // Swapping each staying record to the next free place keeps their order and gathers the others
    // at the end. With A, B, C, where only A goes, i = 1 gives B, A, C and i = 2 gives B, C, A,
    // with kept at 2. Records are swapped by pointer, so handles still point at the same ones.
    if (stays[i]) reflection->SwapElements(holder.get(), descriptor, kept++, static_cast<int>(i));
  }
  // ReleaseLast hands over ownership of the record. It is stored with the whole message, because
  // handles from inside() share only the ownership of that whole and would otherwise dangle.
  auto& removed = std::get_deleter<Ending>(holder)->removed;
  while (size() > static_cast<size_t>(kept))
    removed.emplace_back(reflection->ReleaseLast(holder.get(), descriptor));
}

void Field::keepLast(size_t most) {
  // Taking the larger value first keeps the unsigned subtraction from wrapping: 5 entries with
  // most = 3 give 2, and 2 entries give 0.
  size_t surplus = std::max(size(), most) - most;
  // removeIf asks from the front, once for each record, so the countdown hits exactly the first
  // ones.
  removeIf([&](const Message&) { return surplus > 0 && surplus-- > 0; });
}

Message upmsg(std::string_view type) {
  return Message("up", type);
}
Message downmsg(std::string_view type) {
  return Message("down", type);
}

}  // namespace qv
