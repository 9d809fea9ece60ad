/*
 * Reveals a stored text piece by piece. SetText stores it and empties the label, Restart begins
 * the run, and Tick asks ShowUpTo for the next piece when more than `Interval` has passed. The run
 * ends when the index reaches the length, where the whole text is set at once.
 */
#include "ui/text/typewriter_text.h"

#include "platform/ui/text.h"

namespace game {

void TypewriterText::Awake() { label = GetComponent<Text>(); }

void TypewriterText::SetText(std::string_view text) {
  label = GetComponent<Text>();  // a hidden panel can get its text before Awake runs
  // ShowUpTo appends to the content of the label, so it has to start empty.
  label->SetContent("");
  fullText = text;
}

void TypewriterText::Restart() {
  isRunning = true;
  ShowUpTo(0);
}
void TypewriterText::Complete() { ShowUpTo(TextLength(fullText)); }

void TypewriterText::Tick() {
  if (!isRunning) return;
  elapsed += Time::DeltaTime();
  if (elapsed <= Interval) return;
  // The time beyond the interval is dropped, so a frame adds at most one piece: a frame of 0.05
  // seconds does not add five at an interval of 0.01.
  elapsed = 0;
  ShowUpTo(index + 1);
}

void TypewriterText::ShowUpTo(int character) {
  index = character;
  const int length = TextLength(fullText);
  if (character >= length) {
    isRunning = false;
    return label->SetContent(fullText);
  }
  std::string rest = TextCut(fullText, character);
  std::string_view walked = rest;
  char32_t next = NextCharacter(walked);
  if (next == '<') {
    while (!walked.empty() && next != '>') next = NextCharacter(walked);
  }
  std::string_view piece(rest.data(), rest.size() - walked.size());
  // Moves to the last character of the piece. In "<b>Hi" the index 0 takes the whole tag, becomes
  // 0 + 3 - 1 = 2, and the next tick asks for 3, the "H".
  index += TextLength(piece) - 1;
  label->SetContent(label->Content() + std::string(piece));
}

}  // namespace game
