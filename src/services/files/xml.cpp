/*
 * Converts XML text to a tree of XmlElement values and back, with pugixml in between. Parse turns
 * a syntax error into a FormatError and hands the root to Read, which copies the tree recursively;
 * ToText lets Write rebuild it. The library's document lives only during the call, so the elements
 * own copies of their strings.
 */
#include "services/files/xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

namespace game {
namespace {

XmlElement Read(const pugi::xml_node& node, int level = 1) {
  // The root is level 1, so 200 levels pass and the 201st throws. This bounds the recursion, and
  // with it the use of the stack.
  if (level > 200) throw FormatError("more than 200 nested elements");
  XmlElement element{.Name = node.name()};
  for (auto& attribute : node.attributes()) element.Attributes[attribute.name()] = attribute.value();
  for (auto& child : node.children()) {
    if (child.type() == pugi::node_element) {
      element.Children.push_back(Read(child, level + 1));
    } else {
      // Joins the text around child elements: "a", a child, then "c" gives "ac". Write puts the
      // joined text before the children.
      element.Text += child.value();
    }
  }
  return element;
}

void Write(const XmlElement& element, pugi::xml_node parent) {
  pugi::xml_node node = parent.append_child(element.Name.c_str());
  for (auto& [name, value] : element.Attributes) node.append_attribute(name.c_str()) = value.c_str();
  if (!element.Text.empty()) node.text() = element.Text.c_str();
  for (const XmlElement& child : element.Children) Write(child, node);
}

}  // namespace

XmlElement XmlElement::Parse(std::string_view text) {
  pugi::xml_document document;
  auto result = document.load_buffer(text.data(), text.size());
  if (!result) {
    std::string_view before = text.substr(0, static_cast<std::size_t>(result.offset));
    auto line = std::count(before.begin(), before.end(), '\n') + 1;
    auto column = before.size() - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
    throw FormatError(FormatText("line {0}, column {1}: {2}", line, column, result.description()));
  }
  return Read(document.document_element());
}

std::string XmlElement::ToText() const {
  pugi::xml_document document;
  Write(*this, document);
  std::ostringstream text;
  document.save(text, "  ", pugi::format_default, pugi::encoding_utf8);
  return text.str();
}

const XmlElement* XmlElement::Find(std::string_view child) const {
  auto found = std::find_if(Children.begin(), Children.end(), [&](auto& element) { return element.Name == child; });
  // Points into Children, so a change to that vector can invalidate the result.
  return found == Children.end() ? nullptr : &*found;
}

std::string XmlElement::TextOf(std::string_view child) const {
  const XmlElement* found = Find(child);
  return found ? found->Text : std::string();
}

}  // namespace game
