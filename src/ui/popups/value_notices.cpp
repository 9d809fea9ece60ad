/*
 * Puts a coloured value into a template sentence, and lets notices send a text of their own to an
 * entity. The system fills a notice both when the notice is added and when a value is added, so
 * either may come first. Both handlers end in the same Fill.
 */
#include "ui/popups/value_notices.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "platform/ui/text.h"
#include "ui/numbers/clock_labels.h"
#include "ui/popups/text_message.h"
#include "ui/text/color_tags.h"

namespace game {

REGISTER(NoticeValueComponent);

void MenuNoticeBehaviour::Publish(IEntity& target) {
  TextMessage message;
  message.InitFlagged(PublishedText);
  Service->GetEngine().ScheduleEvent(message, target);
}

void ColouredValueNotice::Fill(std::string_view value) {
  // With the default green, the value 5 becomes <color=#00FF00>5</color>.
  const std::string coloured = FormatText("<color=#{1}>{0}</color>", value, UiColorUtil::ToHex(Colour));
  // The result goes to the label and Template keeps its placeholder, so the notice can be filled
  // again with another value.
  Label->SetContent(ReplaceAll(Template, Placeholder, coloured));
}

void TimedValueNotice::StartCountdown(std::int64_t seconds) {
  if (Countdown) Countdown->Begin(seconds);
}

void TimedValueNotice::Forward(std::string_view text, const Color& colour) {
  SecondLabel->SetContent(text);
  SecondLabel->SetColor(colour);
}
namespace {

class ColouredValueNoticeSystem : public EntityLookup {
 public:
  using NoticeNode = NodeWith<ColouredValueNotice>;
  using ValueNode = NodeWith<NoticeValueComponent>;

  ColouredValueNoticeSystem() {
    On<&ColouredValueNoticeSystem::FillNewNotice>();
    On<&ColouredValueNoticeSystem::FillWithNewValue>();
  }

  void FillNewNotice(ComponentAddedEvent&, NoticeNode& notice, All<ValueNode> value) { Fill(*value, notice); }
  // Runs when the component is added; changing Value in place does not reach the label.
  void FillWithNewValue(ComponentAddedEvent&, ValueNode& value, Each<All<NoticeNode>> notice) { Fill(value, *notice); }

 private:
  static void Fill(const ValueNode& value, const NoticeNode& notice) { notice.Its->Fill(value.Its->Value); }
};
INSTALL("MenuPanelsInstaller.Install", 18, ColouredValueNoticeSystem);

}  // namespace

}  // namespace game
