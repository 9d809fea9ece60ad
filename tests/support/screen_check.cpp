/*
 * Looks for visible faults in the user interface, such as controls that cannot be pressed and
 * texts that overlap, are cut off or have little contrast. LookAtScreen turns the active graphics
 * into a list of Seen, sorted from back to front, and most checks rely on that order to tell what
 * lies above what. ScreenFaults can take two such lists with a frame between them, so that
 * MarkMoving excludes whatever is still animating. The checks append sentences to a shared list of
 * faults, which CheckScreen reports as test failures with a picture beside them.
 */
#include "support/screen_check.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/screen_capture.h"
#include "platform/machine/screen.h"
#include "platform/picture/draw_list.h"
#include "platform/picture/texture_picture.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/maskable_graphic.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"

namespace test {

using namespace platform;

namespace {

constexpr float LineHeight = 1.2f;     // relative to the font size
constexpr float Faint = 0.05f;         // less opaque graphics are treated as invisible
constexpr float Spent = 0.21f;         // less opaque texts belong to disabled controls
constexpr float Shadow = 0.3f;         // texts with a fainter colour are decoration
constexpr float Dense = 0.5f;          // more opaque graphics hide the texts behind them
constexpr float SharedHeight = 0.3f;   // texts may overlap by this share of the smaller text's height
constexpr float Readable = 2;          // minimum contrast between a text and its background
constexpr float ShadeOfWindow = 0.9f;  // graphics that cover this share of the window do so on purpose

const Color Scenery{0.13f, 0.2f, 0.27f};  // colour behind all graphics

// A rectangle that starts inside out, so the first point added sets both corners. Size treats an
// inside-out box as empty.
struct Box {
  Vector2 Min{1e9f, 1e9f}, Max{-1e9f, -1e9f};

  void Add(const Vector2& point) {
    Min = {std::min(Min.X, point.X), std::min(Min.Y, point.Y)};
    Max = {std::max(Max.X, point.X), std::max(Max.Y, point.Y)};
  }
  Vector2 Size() const { return {std::max(Max.X - Min.X, 0.0f), std::max(Max.Y - Min.Y, 0.0f)}; }
  Vector2 Center() const { return (Min + Max) * 0.5f; }
  float Area() const { return Size().X * Size().Y; }
  // Boxes that do not meet give an inside-out result with area 0. The ranges 0 to 10 and 20 to 30,
  // for example, give Min 20 and Max 10.
  Box Common(const Box& other) const {
    return {{std::max(Min.X, other.Min.X), std::max(Min.Y, other.Min.Y)},
            {std::min(Max.X, other.Max.X), std::min(Max.Y, other.Max.Y)}};
  }
  bool Contains(const Vector2& point) const {
    return point.X >= Min.X && point.X <= Max.X && point.Y >= Min.Y && point.Y <= Max.Y;
  }
};

/// Describes a visible graphic and its visible area.
struct Seen {
  Ref<Graphic> Drawn;
  // For a text this is the box around its letters, not its rectangle. It is already cut by the
  // window, by clipping and by masks.
  Box Place;
  Color Tint;
  float Opacity;
  // The canvas's sorting order comes first and the depth of the graphic second, so a higher pair
  // is drawn later.
  std::pair<int, int> Order;
  std::string Words;  // empty unless the graphic is a text
  // Unlike Place, this is not cut by the window or by masks.
  Box Room = Place;   // the graphic's whole rectangle
  bool IsStill = true;
};

std::string PathOf(const GameObject& object) {
  std::string path = object.Name();
  for (Ref<Transform> at = object.GetTransform()->Parent(); at; at = at->Parent()) path = at->Name() + "/" + path;
  return path;
}

Vector2 OnScreen(const RectTransform& rect, const Vector2& local, const Ref<Canvas>& canvas) {
  const Ref<Camera> camera = canvas->EventCamera();
  const Vector3 place = rect.TransformPoint(local);
  // Without an event camera, world positions are used as screen positions directly.
  return static_cast<Vector2>(camera ? camera->WorldToScreenPoint(place) : place);
}

// All four corners are transformed, because a rotated rectangle can have its extremes at any of
// them.
Box OnScreen(const RectTransform& rect, const Rect& local, const Ref<Canvas>& canvas) {
  Box box;
  for (const Vector2& corner :
       {local.Min(), local.Max(), Vector2{local.Min().X, local.Max().Y}, Vector2{local.Max().X, local.Min().Y}}) {
    box.Add(OnScreen(rect, corner, canvas));
  }
  return box;
}

Box Window() { return {{0, 0}, {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}}; }

float OpacityOf(const Graphic& graphic) {
  float opacity = graphic.Color().A;
  for (Ref<Transform> at = graphic.GetTransform(); at; at = at->Parent()) {
    const auto group = at->GetComponent<CanvasGroup>();
    if (!group) continue;
    opacity *= group->Alpha;
    if (group->IgnoreParentGroups) break;
  }
  return opacity;
}

/// Returns the rectangle around the letters of a text, in the text's own space.
Rect Letters(const Text& text) {
  Box box;
  const float scale = text.PixelsPerUnit();
  for (const TextCharacter& letter : text.Characters()) {
    if (letter.Code == ' ' || letter.Code == '\n') continue;
    // The cursor position is the upper left corner of a letter, so the height is subtracted: a
    // font size of 20 reaches 24 units down.
    const Vector2 corner = letter.CursorPosition / scale;
    box.Add(corner);
    box.Add(corner + Vector2{letter.Width / scale, -letter.Look.FontSize * LineHeight});
  }
  // A text made only of blanks gives an empty rectangle, and LookAtScreen then leaves it out.
  return box.Area() > 0 ? Rect(box.Min.X, box.Min.Y, box.Size().X, box.Size().Y) : Rect();
}

/// Whether an object belongs to a vehicle or a hit in the battle. Such names and marks may cover anything.
bool IsOfTheBattlefield(const GameObject& object) {
  const std::string path = PathOf(object);
  return path.starts_with("WorldHud/") || path.starts_with("Hud/EdgeMarkers/") || path.starts_with("Hud/HitMarks/");
}

// Collects the graphics that a player can see, from back to front. Callers compare positions in
// this list to find out what covers what, so the order must be kept when entries are removed.
std::vector<Seen> LookAtScreen() {
  std::vector<Seen> all;
  for (const Ref<Graphic>& graphic : Object::FindObjectsOfType<Graphic>()) {
    const Ref<Canvas> canvas = graphic->GetCanvas();
    const float opacity = OpacityOf(*graphic);
    const auto* image = dynamic_cast<const Image*>(&*graphic);
    // A filled image with almost no fill draws next to nothing, although its rectangle and opacity
    // look normal.
    const bool isEmpty = image && image->Type() == ImageType::Filled && image->FillAmount() < Faint;
    if (!canvas || !graphic->IsActiveAndEnabled() || opacity < Faint || isEmpty) continue;
    const auto rect = graphic->GetComponent<RectTransform>();
    const auto* text = dynamic_cast<const Text*>(&*graphic);
    Box place = OnScreen(*rect, text ? Letters(*text) : rect->Rect(), canvas).Common(Window());
    if (const auto renderer = graphic->GetCanvasRenderer(); renderer && renderer->HasRectClipping()) {
      // The clip rectangle is given in the space of the root canvas, so it is converted with that
      // canvas and not with the graphic's own.
      const Ref<Canvas> root = canvas->RootCanvas();
      place = place.Common(OnScreen(*root->GetComponent<RectTransform>(), renderer->ClipRect(), root));
    }
    for (const Ref<Mask>& mask : graphic->GetComponentsInParent<Mask>()) {
      // A mask does not cut the graphic on its own object, only those below it.
      if (mask->GetGameObject() == graphic->GetGameObject()) continue;
      const auto hole = mask->GetComponent<RectTransform>();
      place = place.Common(OnScreen(*hole, hole->Rect(), canvas));
    }
    // Less than one square pixel is left after cutting, so there is nothing to check.
    if (place.Area() < 1) continue;
    all.push_back({graphic,
                   place,
                   graphic->Color(),
                   opacity,
                   {canvas->SortingOrder, graphic->Depth()},
                   text ? text->Content() : "",
                   OnScreen(*rect, rect->Rect(), canvas)});
  }
  // The stable sort keeps graphics with an equal order in the sequence in which they were found.
  std::ranges::stable_sort(all, {}, &Seen::Order);
  return all;
}

// Compares whole rectangles with a small tolerance for rounding. The words are not compared, so a
// text that changes only its words still counts as unmoved.
bool IsSame(const Seen& one, const Seen& other) {
  constexpr float pixels = 0.01f;
  const auto areNear = [](const Vector2& a, const Vector2& b) {
    return std::abs(a.X - b.X) < pixels && std::abs(a.Y - b.Y) < pixels;
  };
  return one.Drawn == other.Drawn && one.Opacity == other.Opacity && one.Tint == other.Tint &&
         areNear(one.Room.Min, other.Room.Min) && areNear(one.Room.Max, other.Room.Max);
}

/// Marks graphics that fade or move, and graphics behind them: they are not checked yet.
void MarkMoving(std::vector<Seen>& seen, const std::vector<Seen>& before) {
  // These pointers lead into both lists, so neither may grow or shrink while they are in use.
  std::vector<const Seen*> moving;
  const auto compare = [&](const std::vector<Seen>& some, const std::vector<Seen>& others) {
    for (const Seen& part : some) {
      if (std::ranges::none_of(others, [&](const Seen& other) { return IsSame(part, other); })) moving.push_back(&part);
    }
  };
  compare(seen, before);
  // The second direction finds graphics that have vanished or their former places, while the first
  // finds new ones and new places.
  compare(before, seen);
  for (Seen& part : seen) {
    part.IsStill = std::ranges::none_of(moving, [&](const Seen* other) {
      // A part is also left out if its centre lies within something that moves, at its old or its
      // new place.
      return other->Drawn == part.Drawn || other->Place.Contains(part.Place.Center());
    });
  }
}

/// Returns the popup that contains an object, or the menu's cover.
Ref<Transform> PopupAround(const GameObject& object) {
  // Stops at the child directly below "Popups" or "Cover": for "Menu/Popups/Shop/Close" this is
  // "Shop". Comparing two results tells whether two objects belong to the same popup. Both are
  // null outside of popups.
  for (Ref<Transform> at = object.GetTransform(); at->Parent(); at = at->Parent()) {
    if (at->Parent()->Name() == "Popups" || at->Parent()->Name() == "Cover") return at;
  }
  return nullptr;
}

/// Returns the points where a player would press a button: its centre, and half way to its corners.
std::vector<Vector2> MiddleOf(const Box& place) {
  // A quarter of the size is half the way from the centre to a corner. A box of 100 by 40 is
  // tested at its centre and at offsets of 25 and 10.
  const Vector2 reach = place.Size() * 0.25f;
  return {place.Center(), place.Center() - reach, place.Center() + reach, place.Center() + Vector2{reach.X, -reach.Y},
          place.Center() + Vector2{-reach.X, reach.Y}};
}

/// Checks that a press on the visible part of a control reaches this control.
void CheckControls(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  const Ref<EventSystem> events = EventSystem::Current();
  for (const Ref<Selectable>& control : Object::FindObjectsOfType<Selectable>()) {
    const GameObject& object = *control->GetGameObject();
    // Disabled controls, and those in groups that let no pointer through, are not expected to
    // react.
    if (!control->IsInteractable() || !CanvasGroup::LetsPointerHit(object)) continue;
    const auto own = std::ranges::find_if(
        seen, [&](const Seen& part) { return part.Drawn->GetGameObject() == control->GetGameObject(); });
    const Ref<Canvas> canvas = Canvas::NearestTo(object);
    if (!canvas) continue;
    const auto rect = control->GetComponent<RectTransform>();
    const Box whole = OnScreen(*rect, rect->Rect(), canvas);
    if (own == seen.end()) {  // scrolled away, faded out or outside the window
      // Only a control that has a size, lies wholly outside and is under no mask is reported. In a
      // masked list, being out of sight is normal.
      if (whole.Area() > 1 && whole.Common(Window()).Area() < 1 && !control->GetComponentInParent<Mask>())
        faults.push_back(FormatText("{0} lies outside of the window", PathOf(object)));
      continue;
    }
    if (!own->IsStill) continue;
    // Two percent may be missing before a control counts as cut. Controls under a mask or a clip
    // rectangle are excepted, because those cut them on purpose.
    if (whole.Common(Window()).Area() < 0.98f * whole.Area() && own->Place.Area() < 0.98f * whole.Area() &&
        !own->Drawn->GetCanvasRenderer()->HasRectClipping() && !control->GetComponentInParent<Mask>()) {
      faults.push_back(FormatText("{0} stands out of the window", PathOf(object)));
    }
    // Declared outside of the lambda, because all_of stops at the first point that fails. The list
    // then still holds the hits of that point, which name the cover below.
    std::vector<RaycastResult> hits;
    const bool isHit = std::ranges::all_of(MiddleOf(own->Place), [&](const Vector2& place) {
      PointerEventData pointer(events);
      pointer.Position = place;
      hits.clear();
      events->RaycastAll(pointer, hits);
      // Only the topmost hit counts. It may also be a part below the control, such as its label.
      return !hits.empty() && hits[0].GameObject->GetTransform()->IsChildOf(control->GetTransform());
    });
    if (isHit) continue;
    const std::string cover = hits.empty() ? "nothing" : PathOf(*hits[0].GameObject);
    const Ref<Transform> popup = hits.empty() ? nullptr : PopupAround(*hits[0].GameObject);
    // A cover is intended if it belongs to another popup, or if something above the control takes
    // pointer hits and fills more than 90 percent of the window, like the shade behind a dialog.
    const bool isMeant = (popup && popup != PopupAround(object)) || std::ranges::any_of(seen, [&](const Seen& part) {
                           return part.Order > own->Order && part.Place.Area() > ShadeOfWindow * Window().Area() &&
                                  part.Drawn->RaycastTarget;
                         });
    if (!isMeant) faults.push_back(FormatText("{0} is not hit: {1} lies over it", PathOf(object), cover));
  }
}

// Compares each text with the graphics drawn after it. Pairs in different popups are passed over,
// since one popup may lie on top of another.
void CheckTexts(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  for (auto lower = seen.begin(); lower != seen.end(); ++lower) {
    if (lower->Words.empty() || !lower->IsStill) continue;
    for (auto upper = lower + 1; upper != seen.end(); ++upper) {
      const Box common = lower->Place.Common(upper->Place);
      if (common.Area() < 1 || !upper->IsStill) continue;
      if (upper->Words.empty()) {  // a text behind an opaque picture does not disturb
        // Whatever follows is drawn above this picture too, so it cannot mix with the hidden text
        // and the search can end.
        if (upper->Opacity >= Dense && upper->Place.Contains(lower->Place.Center())) break;
        continue;
      }
      const float height = std::min(lower->Place.Size().Y, upper->Place.Size().Y);
      // Small overlaps are tolerated. With heights of 20 and 30 pixels the common part must be at
      // least 0.3 * 20 = 6 pixels high, and at least 3 wide. Equal words are passed over as well.
      if (common.Size().Y < SharedHeight * height || common.Size().X < 3 || upper->Words == lower->Words) continue;
      if (PopupAround(*upper->Drawn->GetGameObject()) != PopupAround(*lower->Drawn->GetGameObject())) continue;
      faults.push_back(FormatText("\"{0}\" of {1} and \"{2}\" of {3} cover each other", lower->Words,
                                  PathOf(*lower->Drawn->GetGameObject()), upper->Words,
                                  PathOf(*upper->Drawn->GetGameObject())));
    }
  }
}

/// Checks that labels stay on their buttons. Longer texts of another language can get more lines than the button has
/// room for.
void CheckLabels(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  constexpr float spare = 2;  // pixels
  for (const Seen& text : seen) {
    const auto control = text.Words.empty() ? nullptr : text.Drawn->GetComponentInParent<Button>();
    if (!control || !text.IsStill) continue;
    const auto rect = control->GetComponent<RectTransform>();
    // The button's box is not cut, while the text's place is, so only letters that can be seen are
    // able to leave the button.
    const Box button = OnScreen(*rect, rect->Rect(), text.Drawn->GetCanvas());
    if (text.Place.Min.X < button.Min.X - spare || text.Place.Max.X > button.Max.X + spare ||
        text.Place.Min.Y < button.Min.Y - spare || text.Place.Max.Y > button.Max.Y + spare)
      faults.push_back(
          FormatText("\"{0}\" of {1} leaves its button", text.Words, PathOf(*text.Drawn->GetGameObject())));
  }
}

/// Checks that a text shows all of its letters inside its rectangle, and does not cross the edge of its background.
void CheckFit(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  constexpr float spare = 3;  // pixels
  // `above` replaces the tolerance in the vertical direction only; the sides keep `spare`.
  const auto reaches = [](const Box& inner, const Box& outer, float above = spare) {
    return inner.Min.X < outer.Min.X - spare || inner.Max.X > outer.Max.X + spare ||
           inner.Min.Y < outer.Min.Y - above || inner.Max.Y > outer.Max.Y + above;
  };
  for (auto at = seen.begin(); at != seen.end(); ++at) {
    const auto* text = dynamic_cast<const Text*>(&*at->Drawn);
    // The text of an input field is exempt, because what is typed may be longer than the field.
    if (!text || !at->IsStill || text->GetComponentInParent<InputField>()) continue;
    const std::string path = PathOf(*text->GetGameObject());
    const auto countEllipses = [](const auto& letters) {
      return std::ranges::count(letters, U'\u2026', &TextCharacter::Code);
    };
    const std::vector<TextCharacter> letters = text->Characters();
    // The comparison is with 0 or 1: a content without an ellipsis may show none, and one with its
    // own may show one. More than that means the layout has shortened the text.
    const bool isCut = countEllipses(letters) > (text->Content().find("\u2026") != std::string::npos);
    if (isCut) faults.push_back(FormatText("\"{0}\" of {1} is cut off", at->Words, path));
    // Fonts leave space above and below the letters.
    const float halfLine = text->FontSize() * text->PixelsPerUnit() / 2;
    if (at->Room.Area() > 1 && reaches(at->Place, at->Room, halfLine))
      faults.push_back(FormatText("\"{0}\" of {1} stands out of its place", at->Words, path));
    // The reverse iterator starts just below the text, so this finds the nearest picture behind
    // its centre. Pictures further back do not matter.
    const auto behind = std::find_if(std::make_reverse_iterator(at), seen.rend(), [&](const Seen& lower) {
      return lower.Words.empty() && lower.Place.Contains(at->Place.Center());
    });
    if (behind != seen.rend() && behind->IsStill && reaches(at->Place, behind->Place))
      faults.push_back(FormatText("\"{0}\" of {1} runs over the edge of {2}", at->Words, path,
                                  PathOf(*behind->Drawn->GetGameObject())));
  }
}

/// Returns the centre of each letter on the screen.
std::vector<Vector2> LettersOnScreen(const Text& text) {
  const float scale = text.PixelsPerUnit();
  std::vector<Vector2> places;
  for (const TextCharacter& letter : text.Characters()) {
    const Vector2 size = {letter.Width / scale, -letter.Look.FontSize * LineHeight};
    // The height is negative, so half of it moves down from the cursor: a font size of 20 gives a
    // middle 12 units below.
    const Vector2 middle = letter.CursorPosition / scale + size * 0.5f;
    // Skips blanks and control characters, which have nothing to hide.
    if (letter.Code > ' ') places.push_back(OnScreen(*text.GetRectTransform(), middle, text.GetCanvas()));
  }
  return places;
}

/// Returns how opaque a picture is at a point.
float DensityAt(const Seen& picture, const Vector2& point) {
  if (!picture.Place.Contains(point)) return 0;
  const Graphic& graphic = *picture.Drawn;
  const CanvasRenderer& renderer = *graphic.GetCanvasRenderer();
  Vector2 local;
  RectTransformUtility::ScreenPointToLocalPointInRectangle(graphic.GetRectTransform(), point,
                                                           graphic.GetCanvas()->EventCamera(), local);
  const std::vector<int>& indices = renderer.Geometry().Indices();
  const auto corner = [&](std::size_t i) -> const UIVertex& {
    return renderer.Geometry().Vertices()[static_cast<std::size_t>(indices[i])];
  };
  const auto cross = [](const Vector2& a, const Vector2& b) { return a.X * b.Y - a.Y * b.X; };
  for (std::size_t i = 0; i + 3 <= indices.size(); i += 3) {
    const UIVertex &a = corner(i), &b = corner(i + 1), &c = corner(i + 2);
    const Vector2 origin(a.Position), toB = Vector2(b.Position) - origin, toC = Vector2(c.Position) - origin;
    // u and v are the shares of the two edges that lead from the origin to the point. With edges
    // (10, 0) and (0, 10), the point (2, 3) gives an area of 100, u = 0.2 and v = 0.3. It lies
    // inside, because neither is negative and their sum is at most 1.
    const float area = cross(toB, toC), u = cross(local - origin, toC) / area, v = cross(toB, local - origin) / area;
    // The negated form also rejects NaN, which a triangle without area can produce.
    if (!(u >= 0 && v >= 0 && u + v <= 1)) continue;
    const auto pixels = PictureOf(renderer.GetTexture());
    // Without pixels to read, the graphic counts as evenly filled.
    if (!pixels) return picture.Opacity;
    const Vector4 uv = a.Uv0 + (b.Uv0 - a.Uv0) * u + (c.Uv0 - a.Uv0) * v;
    // The clamp is needed at the far edge: a coordinate of 1 with 64 pixels would give index 64,
    // one past the last.
    const auto pixel = [](float place, int size) { return std::clamp(static_cast<int>(place * size), 0, size - 1); };
    const int index = pixel(uv.Y, pixels->Height) * pixels->Width + pixel(uv.X, pixels->Width);
    return picture.Opacity * pixels->Pixels[static_cast<std::size_t>(index)].A / 255;
  }
  return 0;
}

/// Whether a picture covers a whole button, or the whole background of a text. In this case, it replaces them on
/// purpose.
bool TakesPlaceOf(const Seen& lower, const Seen& cover, const std::vector<Seen>& seen) {
  // A control is its own surface, while a text is judged by its parent, which carries the
  // background.
  const Ref<Transform> own = lower.Drawn->GetTransform(), surface = lower.Words.empty() ? own : own->Parent();
  return std::ranges::any_of(seen, [&](const Seen& part) {
    return part.Drawn->GetTransform() == surface && cover.Place.Common(part.Place).Area() > 0.98f * part.Place.Area();
  });
}

/// Checks that pictures do not hide letters or buttons. Popups, and pictures that cover the window, may do so.
void CheckCovers(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  for (auto lower = seen.begin(); lower != seen.end(); ++lower) {
    const GameObject& object = *lower->Drawn->GetGameObject();
    const auto* text = dynamic_cast<const Text*>(&*lower->Drawn);
    if (!lower->IsStill || (!text && !object.GetComponent<Selectable>())) continue;
    // A text is tested at each of its letters and a control at the points where it would be
    // pressed. One hidden point is enough for a fault.
    const std::vector<Vector2> places = text ? LettersOnScreen(*text) : MiddleOf(lower->Place);
    const auto cover = std::find_if(lower + 1, seen.end(), [&](const Seen& upper) {
      // A control's own parts, such as an icon on a button, may lie over it.
      const bool isOwn = upper.Drawn->GetTransform()->IsChildOf(object.GetTransform());
      return upper.Words.empty() && upper.Opacity >= Dense && !isOwn &&
             std::ranges::any_of(places, [&](const Vector2& place) {
               // Letters outside of the visible part are ignored, because they are hidden already.
               return lower->Place.Contains(place) && DensityAt(upper, place) >= Dense;
             });
    });
    // Only the lowest cover is judged. If it moves or fills most of the window, nothing is
    // reported for this graphic, even if other pictures follow above it.
    if (cover == seen.end() || !cover->IsStill || cover->Place.Area() > ShadeOfWindow * Window().Area()) continue;
    const GameObject& covering = *cover->Drawn->GetGameObject();
    if (PopupAround(covering) == PopupAround(object) && !TakesPlaceOf(*lower, *cover, seen))
      faults.push_back(FormatText("{0} \"{1}\" is covered by {2}", PathOf(object), lower->Words, PathOf(covering)));
  }
}

// Approximates the relative luminance of a colour: the parts are made linear with an exponent of
// 2.2 and then weighted. Black gives 0 and white gives 1.
float Brightness(const Color& color) {
  const auto linear = [](float part) { return std::pow(std::clamp(part, 0.0f, 1.0f), 2.2f); };
  return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}

/// Checks the contrast of texts. Pictures count with their tint, except pictures with their own material.
void CheckContrast(const std::vector<Seen>& seen, std::vector<std::string>& faults) {
  for (auto text = seen.begin(); text != seen.end(); ++text) {
    const float chosen = text->Drawn->Color().A;
    // Comparing with the text's own alpha singles out the effect of its groups. An alpha of 0.8 in
    // a group of 0.2 gives 0.16, which is below 0.21 * 0.8 = 0.168, so the text counts as disabled
    // and is skipped.
    if (text->Words.empty() || !text->IsStill || chosen <= Shadow || text->Opacity < Spent * chosen) continue;
    Color behind = Scenery;
    // Blends the pictures below the text from back to front, at one point only, the centre of the
    // text. The order of the list matters here, since each layer covers the result so far.
    for (auto lower = seen.begin(); lower != text; ++lower) {
      const bool isPlain = lower->Words.empty() && lower->Drawn->Material() == text->Drawn->Material();
      if (isPlain) behind = Color::Lerp(behind, lower->Drawn->Color(), DensityAt(*lower, text->Place.Center()));
    }
    // The added 0.05 keeps the ratio finite for black: white on black gives 1.05 / 0.05 = 21.
    // Brightnesses of 0.15 and 0.3 give 0.35 / 0.2 = 1.75, which is below the minimum of 2.
    const float a = Brightness(behind) + 0.05f,
                b = Brightness(Color::Lerp(behind, text->Drawn->Color(), text->Opacity)) + 0.05f;
    // A text behind an opaque picture cannot be read anyway, so its contrast is not judged. The
    // search begins at the text itself, which its words exclude.
    const bool isHidden = std::any_of(text, seen.end(), [&](const Seen& upper) {
      return upper.Words.empty() && upper.Opacity >= Dense && upper.Place.Contains(text->Place.Center());
    });
    if (!isHidden && std::max(a, b) < Readable * std::min(a, b))
      faults.push_back(
          FormatText("\"{0}\" of {1} can hardly be read", text->Words, PathOf(*text->Drawn->GetGameObject())));
  }
}

/// Reports labels without a text for their key, which would stay empty without an error.
void CheckWords(std::vector<std::string>& faults) {
  // Searches the captions directly and not the list of seen graphics, because a text without
  // letters has no area and is missing there.
  for (const auto& caption : Object::FindObjectsOfType<game::Caption>()) {
    if (!caption->Key.Key.empty() && caption->Key.Text().empty())
      faults.push_back(FormatText("{0} has no words for \"{1}\"", PathOf(*caption->GetGameObject()), caption->Key.Key));
  }
}

/// Describes the position of every rectangle on the screen, sorted by path.
std::vector<std::string> Places() {
  std::vector<std::string> lines;
  for (const Ref<RectTransform>& rect : Object::FindObjectsOfType<RectTransform>()) {
    const auto corners = rect->GetWorldCorners();
    lines.push_back(FormatText("{0}: {1:0.#} {2:0.#} to {3:0.#} {4:0.#}", PathOf(*rect->GetGameObject()), corners[0].X,
                               corners[0].Y, corners[2].X, corners[2].Y));
  }
  // Sorting makes the result independent of the order in which the objects are found, so two
  // listings can be compared.
  std::sort(lines.begin(), lines.end());
  return lines;
}

}  // namespace

// Runs the checks on the current screen. With `frame`, the screen is looked at before and after
// that call, and only graphics that stayed the same are checked. Without it, everything counts as
// still.
std::vector<std::string> ScreenFaults(const std::function<void()>& frame) {
  const auto look = [] {
    std::vector<Seen> all = LookAtScreen();
    std::erase_if(all, [](const Seen& part) { return IsOfTheBattlefield(*part.Drawn->GetGameObject()); });
    return all;
  };
  std::vector<Seen> before;
  // The comma guarantees that the first look is finished before the frame runs.
  if (frame) before = look(), frame();
  std::vector<Seen> seen = look();
  if (frame) MarkMoving(seen, before);
  std::vector<std::string> faults;
  CheckControls(seen, faults);
  CheckTexts(seen, faults);
  CheckLabels(seen, faults);
  CheckFit(seen, faults);
  CheckCovers(seen, faults);
  CheckContrast(seen, faults);
  CheckWords(faults);
  return faults;
}

void DrawScreen(const std::filesystem::path& png) {
  std::filesystem::create_directories(png.parent_path());
  ScreenCapture::CaptureScreenshot(png);
  // The positions go next to the picture under the same name: "screens/menu.png" gets
  // "screens/menu.txt".
  std::ofstream places(std::filesystem::path(png).replace_extension("txt"));
  for (const std::string& line : Places()) places << line << '\n';
}

void CheckScreen(const std::string& name, const std::function<void()>& frame) {
  const char* folder = std::getenv("SCREENS");
  const auto picture = std::filesystem::path(folder ? folder : "screens") / (name + ".png");
  const auto faults = ScreenFaults(frame);
  // With SCREENS set, a picture is made on each call, otherwise only when there are faults. It is
  // taken after the checks and so shows the state after `frame`.
  if (folder || !faults.empty()) DrawScreen(picture);
  // ADD_FAILURE does not end the test, so all faults of a screen are reported together.
  for (const std::string& fault : faults) ADD_FAILURE() << picture.string() << ": " << fault;
}

}  // namespace test
