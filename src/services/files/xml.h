#pragma once

#include "framework/framework.h"

namespace game {

/// An element of an XML document.
struct XmlElement {
  std::string Name;
  OrderedMap<std::string, std::string> Attributes;
  std::vector<XmlElement> Children;
  std::string Text;

  static XmlElement Parse(std::string_view document);  // returns the root; throws FormatError with line and column
  std::string ToText() const;                          // as a complete document

  const XmlElement* Find(std::string_view child) const;
  std::string TextOf(std::string_view child) const;  // empty if there is no such child
};

}  // namespace game
