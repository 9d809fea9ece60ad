/*
 * Keeps the chosen index within the options and copies the chosen option's text and image to the
 * caption.
 */
#include "platform/ui/dropdown.h"

#include <algorithm>

#include "platform/ui/image.h"
#include "platform/ui/text.h"

namespace platform {

void Dropdown::OnEnable() {
  Selectable::OnEnable();
  RefreshShownValue();
}

void Dropdown::SetValue(int index) {
  // With three options, 7 becomes 2 and -4 becomes 0. Without options the upper limit is -1, and
  // the result is 0.
  index = std::max(0, std::min(index, static_cast<int>(Options.size()) - 1));
  if (std::exchange(value, index) == index) return;
  RefreshShownValue();
  OnValueChanged.Invoke(value);
}

void Dropdown::ClearOptions() {
  Options.clear();
  value = 0;
  RefreshShownValue();
}

void Dropdown::AddOptions(const std::vector<Option>& more) {
  Options.insert(Options.end(), more.begin(), more.end());
  RefreshShownValue();
}

void Dropdown::AddOptions(const std::vector<std::string>& texts) {
  for (auto& text : texts) Options.push_back({text, {}});
  RefreshShownValue();
}

void Dropdown::RefreshShownValue() {
  // A negative value turns into a huge index, so it also shows an empty option.
  auto index = static_cast<std::size_t>(value);
  Option shown = index < Options.size() ? Options[index] : Option();
  if (CaptionText) CaptionText->SetContent(shown.Text);
  if (CaptionImage) CaptionImage->SetSprite(shown.Image);
}

}  // namespace platform
