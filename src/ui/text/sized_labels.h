#pragma once

#include "framework/entity.h"
#include "platform/ui/ui_behaviour.h"
#include "services/config/localized_text_source.h"

namespace platform {
class RectTransform;
class Scrollbar;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// A long text in a scroll view: at the top while it can be scrolled, else at the bottom.
class AutoSizedLabel : public UIBehaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;  // may be none
  FIELDS(UIBehaviour, Scrollbar)
  std::string Text() const;
  void SetTextAndRebuild(std::string_view text);
  void PinToScrollbar();
  void Update() override { PinToScrollbar(); }
};

/// Lies where another rectangle lies.
class RectFollower : public UIBehaviour {
 public:
  Ref<RectTransform> Source;
  FIELDS(UIBehaviour, Source)
  void Follow();
  void LateUpdate() override { Follow(); }
};

class IconValueLabel : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<platform::Text> Text;
  int Value = 0;
  std::string Format = "{0}";
  FIELDS(Behaviour, Icon, Text, Value, Format)
  const std::string& IconKey() const;
  void SetIconKey(std::string_view key);
  void SetValue(int value);
};

/// The heading of a group of entries; without entries it is hidden.
class EntryGroupLabel : public LocalizedTextSource {
 public:
  std::vector<Ref<GameObject>> Entries;
  FIELDS(LocalizedTextSource, Entries)
  OrderedMap<EntityId, Ref<GameObject>> EntriesById;
  int Count = 0;
  static PerRun<Ref<EntryGroupLabel>> Shared;

  void Refresh() override;
  void Clear();
  static std::string TextForEntity(EntityId id);
};

/// Two lists of objects that belong together.
class IndexedObjectPair : public Behaviour {
 public:
  std::vector<Ref<GameObject>> FirstObjects, SecondObjects;
  FIELDS(Behaviour, FirstObjects, SecondObjects)
  Ref<GameObject> First(std::uint8_t index) const { return At(FirstObjects, index); }
  Ref<GameObject> Second(std::uint8_t index) const { return At(SecondObjects, index); }
};

}  // namespace game
