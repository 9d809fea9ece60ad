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
struct StoreLevelComponent : PlainComponent, SharedMarker {  // below the level Required, indicators show no marks
  std::string Required;
  FIELDS(PlainComponent, Required)
};
struct StoreModeComponent : PlainComponent, SharedMarker {};  // on any entity, while a special sale lasts

struct StoreIndicatorIcon {
  std::string Key, Sprite;  // Key is the server's name for the picture Sprite
  RECORD(Key, Sprite)
};

/// Marks news on a button that opens the store. All indicators show the same marks.
class StoreIndicator : public Behaviour, public IComponent {
 public:
  struct State {
    bool IconOn = false, MarkA = false, MarkB = false, MarkC = false, Enabled = true;
  };
  Ref<GameObject> MarkAObject, MarkCObject;  // MarkA is for news, MarkC for urgent news
  Ref<SpriteByKeyImage> IconImage;           // shown instead of MarkAObject and MarkCObject
  std::vector<StoreIndicatorIcon> Icons{{"gift", "gift"}, {"prize", "prize"}, {"sale", "special"}, {"season", "flag"}};
  FIELDS(Behaviour, MarkAObject, MarkCObject, IconImage, Icons)

  static Ref<StoreIndicator> Build(GameObject& button);  // in the upper right corner of the button
  static State& Flags();
  void Set(bool State::* flag, bool value) const;
  void Select(std::string_view key, bool on) const;  // an unknown key hides the icon
  void Refresh() const;
  void OnEnable() override { Refresh(); }
};

}  // namespace game
