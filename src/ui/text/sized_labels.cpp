/*
 * Holds labels that adapt to their content or to another object. Two of them work by frame: one
 * pins its rectangle by the state of a scrollbar, the other copies a source rectangle in
 * LateUpdate, after the Update calls of that frame. The others change when they are called, and
 * the group heading hides itself while its count is 0.
 */
#include "ui/text/sized_labels.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/text.h"

namespace game {

std::string AutoSizedLabel::Text() const { return GetComponent<platform::Text>()->Content(); }

void AutoSizedLabel::SetTextAndRebuild(std::string_view text) {
  GetComponent<platform::Text>()->SetContent(text);
  // A long text is shown from its beginning, whatever the scroll position was before.
  if (Scrollbar) Scrollbar->SetValue(1);
  LayoutRebuilder::ForceRebuildLayoutImmediate(GetRectTransform());
}

void AutoSizedLabel::PinToScrollbar() {
  auto rectangle = GetRectTransform();
  // The scrollbar's own active flag decides: 1 pins the text to the top, 0 to the bottom, also
  // when there is no scrollbar.
  float y = Scrollbar && Scrollbar->GetGameObject()->ActiveSelf() ? 1 : 0;
  rectangle->SetAnchorMin({rectangle->AnchorMin().X, y});
  rectangle->SetAnchorMax({rectangle->AnchorMax().X, y});
  rectangle->SetPivot({rectangle->Pivot().X, y});
}

void RectFollower::Follow() {
  auto rectangle = GetRectTransform();
  rectangle->SetPivot(Source->Pivot());
  rectangle->SetSizeDelta(Source->SizeDelta());
  // The pose comes last because the position of a rectangle is that of its pivot, which is changed
  // above. The anchors are not copied, and the size delta is relative to them.
  rectangle->SetPose(Source->Position(), Source->Rotation());
}

const std::string& IconValueLabel::IconKey() const { return Icon->Key; }
void IconValueLabel::SetIconKey(std::string_view key) { Icon->SetKey(key); }
void IconValueLabel::SetValue(int value) {
  Value = value;
  Text->SetContent(FormatText(Format, value));
}

PerRun<Ref<EntryGroupLabel>> EntryGroupLabel::Shared;

// Hides the heading after the base class has refreshed it; the code here does not activate it
// again when the count is above 0.
void EntryGroupLabel::Refresh() {
  LocalizedTextSource::Refresh();
  if (Count == 0) GetGameObject()->SetActive(false);
}

// Switches the entry objects off but leaves them in `Entries`; the map and the count are emptied.
void EntryGroupLabel::Clear() {
  for (auto& entry : Entries) entry->SetActive(false);
  EntriesById.clear();
  Count = 0;
  GetGameObject()->SetActive(false);
}

std::string EntryGroupLabel::TextForEntity(EntityId id) {
  return EntityLookup::GetEntityById(id).GetComponentOf<NameTextComponent>().Text;
}

}  // namespace game
