/*
 * Turns values into JSON and back, guided by a FieldKind that tells how a value is walked, made or
 * converted to text. Write sends a Writer through the value, which appends to one string. Read
 * works in two steps: the SAX parser of nlohmann feeds Parser, which builds a tree of Nodes, then
 * ReadValue walks the tree and the kinds together. A syntax error therefore throws before the
 * target is touched, but a wrong value can throw after earlier fields were changed.
 */
#include "platform/core/json.h"

#include <nlohmann/json.hpp>

#include "platform/core/errors.h"

namespace platform::json {
namespace {

// Limits the recursion of ReadValue and of destroying nested Nodes, which both go deeper with each
// bracket.
constexpr std::size_t DeepestNesting = 200;
constexpr std::string_view ClassKey = "Class";  // the key with the class name of a polymorphic record

void Quote(std::string& out, std::string_view text) {
  out += '"';
  for (char c : text) {
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      case '\b':
        out += "\\b";
        break;
      case '\f':
        out += "\\f";
        break;
      default:
        // Without the cast, the bytes of UTF-8 text would be negative where char is signed, and
        // would be taken for control characters.
        if (static_cast<unsigned char>(c) >= 0x20) {
          out += c;
        } else {
          constexpr char digits[] = "0123456789abcdef";
          out += "\\u00";
          out += digits[c >> 4];
          out += digits[c & 15];
        }
    }
  }
  out += '"';
}

/// Whether a kind has a form in JSON. References to scene objects have none.
bool IsWritable(const FieldKind& kind) {
  return kind.Fields || kind.WriteText || kind.Base || (kind.Element && IsWritable(*kind.Element));
}

class Writer {
 public:
  explicit Writer(bool pretty) : pretty(pretty) {}

  // Appends exactly one JSON value. The order of the tests matters: optionals and maps have an
  // Element too, so they must be recognized before lists.
  void Value(const FieldKind& kind, void* value) {
    if (kind.Fields) {
      Record([&](FieldVisitor& visitor) { kind.Fields(value, visitor); });
    } else if (kind.Base) {
      Varied(kind, value);
    } else if (kind.IsOptional) {
      bool any = false;
      kind.Each(value, [&](void*, void* element) { any = true, Value(*kind.Element, element); });
      if (!any) Text += "null";
    } else if (kind.Key) {
      Open('{');
      kind.Each(value, [&](void* key, void* element) {
        // Tested for each entry, so an empty map with such keys is still written, as {}.
        if (!kind.Key->WriteText) throw NotSupportedError("JSON cannot have keys of this type");
        Name(kind.Key->WriteText(key));
        Value(*kind.Element, element);
      });
      Close('}');
    } else if (kind.Element) {
      Open('[');
      kind.Each(value, [&](void*, void* element) { Next(), Value(*kind.Element, element); });
      Close(']');
    } else if (kind.WriteText) {
      Plain(kind, kind.WriteText(value));
    } else {
      Text += "null";
    }
  }

  std::string Text;

 private:
  template <class F>
  void Record(const F& visit, std::string_view className = {}) {
    struct Fields : FieldVisitor {
      explicit Fields(Writer& writer) : Out(writer) {}
      void Field(std::string_view name, const FieldKind& kind, void* value) override {
        // A field without a JSON form is left out together with its name, so reading the text back
        // leaves that field as it is.
        if (IsWritable(kind)) Out.Name(name), Out.Value(kind, value);
      }
      Writer& Out;
    } fields(*this);
    Open('{');
    if (!className.empty()) Name(ClassKey), Quote(Text, className);
    visit(fields);
    Close('}');
  }

  void Varied(const FieldKind& kind, void* value) {
    Described* object = kind.Object(value);
    if (!object) {
      Text += "null";
      return;
    }
    const ClassInfo& type = ClassOf(*object);
    // The class name is written only if it differs from the declared class, which MakeVaried
    // assumes when the key is missing. A field declared as Shape that holds a Circle gets "Class":
    // "Circle".
    Record([&](FieldVisitor& visitor) { object->VisitFields(visitor); }, &type == &kind.Base() ? "" : type.Name);
  }

  // Decides between bare and quoted text by the first and last character. -0.5 and 1e-7 stay bare,
  // while -Infinity ends with a letter and is quoted, as JSON has no such number.
  void Plain(const FieldKind& kind, const std::string& text) {
    char first = text.empty() ? '\0' : text.front(), last = text.empty() ? '\0' : text.back();
    auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    if (kind.Type == typeid(bool))
      Text += text == "True" ? "true" : "false";
    else if (kind.IsNumber && (isDigit(first) || first == '-') && isDigit(last))
      Text += text;
    else
      Quote(Text, text);  // also NaN, Infinity and the names of enumerations
  }

  void Name(std::string_view name) {
    Next();
    Quote(Text, name);
    Text += pretty ? ": " : ":";
  }
  void Open(char bracket) {
    Text += bracket;
    ++depth;
    isFirst = true;
  }
  // Must run before each element or name, as it puts the comma after the previous one.
  void Next() {
    if (!isFirst) Text += ',';
    isFirst = false;
    Break();
  }
  void Close(char bracket) {
    --depth;
    // If isFirst is still true, nothing was written inside, and the brackets stay together as []
    // or {}.
    if (!isFirst) Break();
    // The enclosing list or object now has at least this element, so its next one needs a comma.
    // Open had overwritten its state.
    isFirst = false;
    Text += bracket;
  }
  void Break() {
    if (pretty) Text.append(1, '\n').append(4 * depth, ' ');
  }

  bool pretty, isFirst = true;
  std::size_t depth = 0;
};

/// A part of the document. Numbers are still text.
struct Node {
  // The order must match the names in Expect, which are indexed by these values.
  enum Shape { Null, Plain, List, Record } Is = Null;
  // Name is the key in the enclosing object; it is empty for list elements and the root.
  std::string Name, Text;
  std::vector<Node> Children;
};

class Parser : public nlohmann::json_sax<nlohmann::json> {
 public:
  Node Root;

  bool null() override { return Add(Node::Null); }
  bool boolean(bool value) override { return Add(Node::Plain, value ? "true" : "false"); }
  bool number_integer(number_integer_t value) override { return Add(Node::Plain, std::to_string(value)); }
  bool number_unsigned(number_unsigned_t value) override { return Add(Node::Plain, std::to_string(value)); }
  // Keeps the digits as they were written, so nothing is lost by a conversion to double and back.
  bool number_float(number_float_t, const string_t& text) override { return Add(Node::Plain, text); }
  bool string(string_t& text) override { return Add(Node::Plain, std::move(text)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(std::size_t) override { return Open(Node::Record); }
  bool start_array(std::size_t) override { return Open(Node::List); }
  // The key waits here until Add moves it into the next node and clears it.
  bool key(string_t& text) override { return name = std::move(text), true; }
  bool end_object() override { return open.pop_back(), true; }
  bool end_array() override { return open.pop_back(), true; }
  bool parse_error(std::size_t place, const std::string&, const nlohmann::json::exception&) override {
    throw FormatError("invalid JSON: error at character " + std::to_string(place));
  }

 private:
  bool Add(Node::Shape shape, std::string text = {}) {
    Node node{shape, std::exchange(name, {}), std::move(text), {}};
    if (open.empty())
      Root = std::move(node);
    else
      open.back()->Children.push_back(std::move(node));
    return true;
  }
  bool Open(Node::Shape shape) {
    // With 200 lists or objects open, one more is refused.
    if (open.size() >= DeepestNesting) throw FormatError("JSON is nested too deeply");
    Add(shape);
    // The pointer stays valid: only the innermost list grows.
    open.push_back(open.empty() ? &Root : &open.back()->Children.back());
    return true;
  }

  std::string name;
  // The lists and objects not closed yet, the innermost last. While it is empty, a new value
  // becomes the root.
  std::vector<Node*> open;
};

void ReadValue(const FieldKind& kind, void* value, const Node& node);

const Node* Find(const Node& record, std::string_view name) {  // returns the last one if a name occurs twice
  auto found =
      std::find_if(record.Children.rbegin(), record.Children.rend(), [&](auto& node) { return node.Name == name; });
  return found == record.Children.rend() ? nullptr : &*found;
}

struct FieldReader : FieldVisitor {
  explicit FieldReader(const Node& record) : Record(record) {}
  void Field(std::string_view name, const FieldKind& kind, void* value) override {
    // A field that is missing in the JSON keeps its value, and names that no field asks for are
    // ignored.
    if (const Node* node = Find(Record, name)) ReadValue(kind, value, *node);
  }
  const Node& Record;
};

void Expect(const Node& node, Node::Shape shape) {
  if (node.Is == shape) return;
  constexpr std::string_view names[] = {"null", "a plain value", "a list", "an object"};
  throw FormatError("JSON: '" + node.Name + "' is " + std::string(names[node.Is]) + ", not " +
                    std::string(names[shape]));
}

std::shared_ptr<Described> MakeVaried(const ClassInfo& base, const Node& node) {
  const ClassInfo* type = &base;
  if (const Node* name = Find(node, ClassKey)) type = ClassInfo::Find(name->Text);
  // The class comes from the text, so it must be known, derive from the declared class and be one
  // that can be created.
  if (!type || !type->Is(base) || !type->Make) throw FormatError("JSON: '" + node.Name + "' has no known class");
  return std::shared_ptr<Described>(type->Create());
}

void ReadValue(const FieldKind& kind, void* value, const Node& node) {
  // A kind that has neither Base nor Clear keeps its old value.
  if (node.Is == Node::Null) {  // null clears the value if its type allows that
    if (kind.Base)
      kind.SetObject(value, nullptr);
    else if (kind.Clear)
      kind.Clear(value);
  } else if (kind.Fields) {
    Expect(node, Node::Record);
    FieldReader reader(node);
    kind.Fields(value, reader);
  } else if (kind.Base) {
    Expect(node, Node::Record);
    auto object = MakeVaried(kind.Base(), node);
    FieldReader reader(node);
    object->VisitFields(reader);
    // Stored only after all its fields were read, so an error in them leaves the previous object
    // in place.
    kind.SetObject(value, object);
  } else if (kind.IsOptional) {
    // JSON has no extra level for an optional, so the same node is read again as its element.
    kind.Add(value, [&](void*, void* element) { ReadValue(*kind.Element, element, node); });
  } else if (kind.Element) {
    Expect(node, kind.Key ? Node::Record : Node::List);
    if (!kind.Add) {  // fixed length: missing elements keep their value, extra ones are ignored
      auto next = node.Children.begin();
      kind.Each(value, [&](void*, void* element) {
        if (next != node.Children.end()) ReadValue(*kind.Element, element, *next++);
      });
      return;
    }
    // Reading replaces the old elements and does not add to them.
    kind.Clear(value);
    for (const Node& child : node.Children) {
      kind.Add(value, [&](void* key, void* element) {
        if (key && !(kind.Key->ReadText && kind.Key->ReadText(key, child.Name))) {
          throw FormatError("JSON: '" + child.Name + "' is not a key of '" + node.Name + "'");
        }
        ReadValue(*kind.Element, element, child);
      });
    }
  } else if (kind.ReadText) {
    // A plain node does not tell 5 from "5". That lets numbers such as NaN, which Writer puts in
    // quotes, reach ReadText like others.
    Expect(node, Node::Plain);
    if (!kind.ReadText(value, node.Text))
      throw FormatError("JSON: '" + node.Name + "' cannot be '" + node.Text.substr(0, 100) + "'");
  }
}

}  // namespace

std::string Write(const FieldKind& kind, const void* value, bool pretty) {
  Writer writer(pretty);
  // The functions of a kind take a mutable pointer because they serve reading as well; Writer
  // passes the value on only to get its contents.
  writer.Value(kind, const_cast<void*>(value));
  return std::move(writer.Text);
}

void Read(const FieldKind& kind, void* value, std::string_view text) {
  Parser parser;
  // Drops a UTF-8 byte order mark, so that error positions count from the text after it.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  // The result needs no check, as parse_error throws.
  nlohmann::json::sax_parse(text.begin(), text.end(), &parser);
  ReadValue(kind, value, parser.Root);
}

}  // namespace platform::json
