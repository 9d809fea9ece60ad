#pragma once

#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/dropdowns/option_list.h"

namespace game {

/// The options of one model, and what their rows look like.
struct RowKind {
  Ref<Transform> ContentPrefab;
  int Height = 100;
  Ref<OptionListModel> Model;  // with captions when it is a `LabeledOptionListModel`
  RECORD(ContentPrefab, Height, Model)
};

/// The scrolled content of a long list: the options of several models, one below the other. Only the rows in the
/// viewport have objects, and those are used again.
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
  void ScrollTo(float offset);  // or to the end, where the list has become shorter
  float VisibleBottom() const { return ScrollOffset() + Viewport->Rect().Height; }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void On(const RowSelected&) override { laidOutAt.reset(); }

 private:
  Ref<RectTransform> Content() const { return GetComponent<RectTransform>(); }
  void Place(const Component& part, int top, int height) const;
  Ref<VirtualListRow> CreateRow(const RowKind& kind) const;

  std::map<std::size_t, std::vector<Ref<VirtualListRow>>> pools;  // by the place of their kind
  std::vector<Ref<Text>> headers;
  std::optional<float> laidOutAt;  // the scroll offset; none after a change
  float laidOutWidth = 0;
};

}  // namespace game
