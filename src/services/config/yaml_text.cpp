/*
 * Converts YAML text to ConfigValue trees and back with yaml-cpp. While parsing, the library calls
 * DocumentBuilder, which keeps unfinished lists and mappings on a stack and puts each finished
 * value into the container around it. ParseYaml turns the library's exceptions into YamlException
 * with source, line and column. Emit and SizeOfValue walk a finished tree recursively.
 */
#include "services/config/yaml_text.h"

#include <yaml-cpp/emitter.h>
#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/exceptions.h>
#include <yaml-cpp/parser.h>

#include <algorithm>
#include <sstream>

#include "services/config/config_data.h"
#include "services/config/yaml_service.h"

namespace game {
namespace {

constexpr std::ptrdiff_t MostBrackets = 100'000;  // the library needs 250 bytes for each open bracket
// Bytes that aliases may add; without a limit, a few lines could expand to billions.
constexpr std::size_t MostCopied = 4 << 20;

/// Builds the values while the parser reads. Numbers and truth values stay texts.
class DocumentBuilder final : public YAML::EventHandler {
 public:
  ConfigValue Root;
  YAML::Mark RootMark = YAML::Mark::null_mark();

  void OnDocumentStart(const YAML::Mark& mark) override { RootMark = mark; }
  void OnDocumentEnd() override {}
  void OnNull(const YAML::Mark& mark, YAML::anchor_t anchor) override { Put(mark, anchor, {}); }
  void OnScalar(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor, const std::string& text) override {
    Put(mark, anchor, text);
  }
  void OnAlias(const YAML::Mark& mark, YAML::anchor_t anchor) override {
    const ConfigValue* meant = anchors.Find(anchor);
    // Put records the anchor of a list or mapping when the container is closed. In "&a [*a]" the
    // alias comes before that, so nothing is found.
    if (!meant) throw YAML::ParserException(mark, "an alias is inside the value that it repeats");
    // The size is added before the copy is made, so the limit stops the copy that would exceed it.
    // The total covers the whole document, because nested aliases multiply: if b repeats a ten
    // times and c repeats b ten times, c alone adds about a hundred times the size of a.
    copied += SizeOfValue(*meant);
    if (copied > MostCopied) throw YAML::ParserException(mark, "aliases expand to too much data");
    Put(mark, 0, DeepCopy::Copy(*meant));  // a copy, because merging changes values in place
  }
  void OnSequenceStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                       YAML::EmitterStyle::value) override {
    open.push_back({std::make_shared<ConfigList>(), mark, anchor});
  }
  void OnMapStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                  YAML::EmitterStyle::value) override {
    open.push_back({std::make_shared<ConfigMap>(), mark, anchor});
  }
  void OnSequenceEnd() override { Close(); }
  void OnMapEnd() override { Close(); }

 private:
  struct Container {
    ConfigValue Value;
    YAML::Mark Mark;
    YAML::anchor_t Anchor;
    std::optional<std::string> Key = {};  // key whose value is not read yet
  };

  // The container must leave the stack before Put runs, because Put takes the last open container
  // as the surrounding one.
  void Close() {
    Container closed = std::move(open.back());
    open.pop_back();
    Put(closed.Mark, closed.Anchor, std::move(closed.Value));
  }

  // Receives every finished value, and in a mapping takes keys and values in turn. For "{x: 1}"
  // the first call remembers x in Key, and the second adds 1 below x and clears Key again. The
  // anchor 0 stands for none.
  void Put(const YAML::Mark& mark, YAML::anchor_t anchor, ConfigValue value) {
    // A list or mapping is shared with the tree here, and OnAlias copies it before it is used
    // again.
    if (anchor) anchors[anchor] = value;
    if (open.empty()) {
      Root = std::move(value);
      RootMark = mark;
    } else if (Container& container = open.back(); ConfigList* list = container.Value.List()) {
      list->push_back(std::move(value));
    } else if (container.Key) {
      container.Value.Map()->Add(*std::exchange(container.Key, {}), std::move(value));
    } else {
      const std::string* key = value.Text();
      if (!key) throw YAML::ParserException(mark, "a key must be a text, not " + std::string(KindOfValue(value)));
      // Checked as soon as the key is read, so that the error points at the repeated key and not
      // at its value.
      if (container.Value.Map()->Contains(*key)) {
        throw YAML::ParserException(mark, "duplicate key \"" + *key + "\"");
      }
      container.Key = *key;
    }
  }

  std::vector<Container> open;
  OrderedMap<YAML::anchor_t, ConfigValue> anchors;
  std::size_t copied = 0;
};

[[noreturn]] void Fail(std::string_view source, const YAML::Mark& mark, std::string_view what) {
  // The library counts lines and columns from zero.
  throw YamlException(FormatText("{0}{1}line {2}, column {3}: {4}", source, source.empty() ? "" : ", ", mark.line + 1,
                                 mark.column + 1, what));
}

void Emit(YAML::Emitter& out, const ConfigValue& value) {
  if (const std::string* text = value.Text()) {
    out << *text;
  } else if (ConfigList* list = value.List()) {
    out << YAML::BeginSeq;
    for (const ConfigValue& element : *list) Emit(out, element);
    out << YAML::EndSeq;
  } else if (ConfigMap* map = value.Map()) {
    out << YAML::BeginMap;
    for (auto& [key, element] : *map) {
      out << YAML::Key << key << YAML::Value;
      Emit(out, element);
    }
    out << YAML::EndMap;
  } else {
    out << YAML::Null;
  }
}

}  // namespace

std::string_view KindOfValue(const ConfigValue& value) {
  return value.Text() ? "a text" : value.List() ? "a list" : value.Map() ? "a mapping" : "nothing";
}

// A list of "ab" and "c" counts three values and three characters.
std::size_t SizeOfValue(const ConfigValue& value) {
  std::size_t size = sizeof(ConfigValue);
  if (const std::string* text = value.Text()) {
    size += text->size();
  } else if (ConfigList* list = value.List()) {
    for (const ConfigValue& element : *list) size += SizeOfValue(element);
  } else if (ConfigMap* map = value.Map()) {
    for (auto& [key, element] : *map) size += key.size() + SizeOfValue(element);
  }
  return size;
}

std::shared_ptr<ConfigMap> ParseYaml(std::string_view text, std::string_view source) {
  if (std::ranges::count(text, '[') + std::ranges::count(text, '{') > MostBrackets) {
    Fail(source, YAML::Mark(), "too many brackets");
  }
  DocumentBuilder document;
  try {
    std::istringstream stream{std::string(text)};
    YAML::Parser(stream).HandleNextDocument(document);
  } catch (const YAML::Exception& error) {
    Fail(source, error.mark, error.msg);
  }
  // The root is empty if the text has no document, or if the document is just a null such as "~".
  if (document.Root.index() == 0) return std::make_shared<ConfigMap>();
  auto* map = std::get_if<std::shared_ptr<ConfigMap>>(&document.Root);
  if (!map)
    Fail(source, document.RootMark, FormatText("a document must be a mapping, not {0}", KindOfValue(document.Root)));
  return *map;
}

std::string WriteYaml(const ConfigValue& value) {
  YAML::Emitter out;
  Emit(out, value);
  return std::string(out.c_str(), out.size()) + "\n";
}

}  // namespace game
