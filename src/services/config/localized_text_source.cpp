/*
 * Derives a document path and a key from the class name unless a subclass overrides them, and
 * Refresh applies the entry found there to the object's own fields.
 */
#include "services/config/localized_text_source.h"

#include "services/scene/scene_object_util.h"

namespace game {

std::string LocalizedTextSource::DefaultPath() const { return "texts/" + ToLower(ClassOf(*this).Name) + PathSuffix(); }

std::string LocalizedTextSource::ConfigKey() const {
  return UsesDefaultKey() ? LowerFirstNaming(ClassOf(*this).Name) : ExplicitKey;
}

void LocalizedTextSource::Refresh() {
  auto entry = ConfigProvider->GetConfig(ConfigPath())->Get(ConfigKey());
  SceneObjectUtil::ApplyProperties(*this, *entry);
  isLoaded = entry != nullptr;
}

}  // namespace game
