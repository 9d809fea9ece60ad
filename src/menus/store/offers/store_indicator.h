#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the user.

struct StoreIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct StoreNewsComponent : PlainComponent, SharedMarker {
  bool IsUrgent = false;
  FIELDS(PlainComponent, IsUrgent)
};
struct StoreLevelComponent : PlainComponent, SharedMarker {  // below it the store shows no marks
  std::string Required;
  FIELDS(PlainComponent, Required)
};
struct StoreModeComponent : PlainComponent, SharedMarker {};  // on any entity, while a special sale lasts

struct StoreIndicatorIcon {
  std::string Key, Sprite;  // the name of the server, and that of the picture
  RECORD(Key, Sprite)
};

/// The mark on a way into the store. All of them show the same.
class StoreIndicator : public Behaviour, public IComponent {
 public:
  struct State {
    bool IconOn = false, MarkA = false, MarkB = false, MarkC = false, Enabled = true;
  };
  Ref<GameObject> MarkAObject, MarkCObject;  // news, urgent news
  Ref<SpriteByKeyImage> IconImage;           // in place of both
  std::vector<StoreIndicatorIcon> Icons{{"gift", "gift"}, {"prize", "prize"}, {"sale", "special"}, {"season", "flag"}};
  FIELDS(Behaviour, MarkAObject, MarkCObject, IconImage, Icons)

  static Ref<StoreIndicator> Build(GameObject& button);  // at its upper right corner
  static State& Flags();
  void Set(bool State::* flag, bool value) const;
  void Select(std::string_view key, bool on) const;  // an unknown key switches the icon off
  void Refresh() const;
  void OnEnable() override { Refresh(); }
};

}  // namespace game
