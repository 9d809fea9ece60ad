#pragma once

#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/dropdowns/option_list.h"

namespace game {

/// A part of the list: the options of a model, and the look of their rows.
struct RowKind {
  Ref<Transform> ContentPrefab;
  int Height = 100;
  Ref<OptionListModel> Model;  // a LabeledOptionListModel adds captions
  RECORD(ContentPrefab, Height, Model)
};

/// The scrolled content of a long list with the options of several models. Only visible rows have objects, which are
/// reused.
class StoreListLayout : public Behaviour, public Receives<RowSelected> {
 public:
  static constexpr int CaptionHeight = 200;
  Ref<Text> CaptionPrefab;
  Ref<VirtualListRow> RowPrefab;
  std::vector<RowKind> Kinds;
  int Spacing = 10;
  Ref<RectTransform> Viewport;
  FIELDS(Behaviour, CaptionPrefab, RowPrefab, Kinds, Spacing, Viewport)

  void UpdateContentSize();
  void Layout();
  float ScrollOffset() const { return Content()->AnchoredPosition().Y; }
  void ScrollTo(float offset);  // scrolls to the end if the list is too short
  float VisibleBottom() const { return ScrollOffset() + Viewport->Rect().Height; }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void On(const RowSelected&) override { laidOutAt.reset(); }

 private:
  Ref<RectTransform> Content() const { return GetComponent<RectTransform>(); }
  void Place(const Component& part, int top, int height) const;
  Ref<VirtualListRow> CreateRow(const RowKind& kind) const;

  std::map<std::size_t, std::vector<Ref<VirtualListRow>>> pools;  // by index in Kinds
  std::vector<Ref<Text>> headers;
  std::optional<float> laidOutAt;  // scroll offset at the last layout; empty after a change
  float laidOutWidth = 0;
};

}  // namespace game
