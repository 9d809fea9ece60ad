#pragma once

#include <set>

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace test {

/// Creates everything that a server can share. All fields get the same value, and all lists get one entry.
struct ServerTalk {
  float Number = 0;
  game::EntityId Id = 0;  // used for all fields that name an entity

  template <class Base>
  static std::vector<const platform::ClassInfo*> Classes(const std::set<std::string_view>& except = {}) {
    return ClassesOf(platform::ClassOf<Base>(), except);
  }
  template <class Base>
  std::shared_ptr<Base> Make(const platform::ClassInfo& type) const {
    return std::dynamic_pointer_cast<Base>(MakeAny(type));
  }

 private:
  static std::vector<const platform::ClassInfo*> ClassesOf(const platform::ClassInfo& base,
                                                           const std::set<std::string_view>& except);
  std::shared_ptr<platform::Described> MakeAny(const platform::ClassInfo& type) const;
};

}  // namespace test
