/*
 * Sets the text and pictures of a DrawItem as outlines on a cairo path. Set decodes the runs into
 * Sorts, which Faces gives a font and a width; BreakLines deals them out to SetLines; then Set
 * places each line by the item's alignment, sends letters to AddLetter and returns the pictures
 * with their positions. Faces owns the FreeType library and the opened fonts, and a Sort only
 * borrows its face and its picture, so Sorts must not outlive the call to Set.
 */
#include "engine/pictures/typesetter.h"

#include <cairo/cairo.h>
#include <ft2build.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <map>

#include "engine/assets/asset.h"
#include "engine/not_available.h"

#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace QuarnCore::Engine {
namespace {

constexpr char kBuiltInFontFile[] = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
// In units of the letters' size, and the same for every font, so that a change of language moves nothing.
constexpr float kLineHeight = 1.25f;
// At letter size 20 a line is 25 high and its baseline lies 7.2 below the middle, so 19.7 below
// the top.
constexpr float kBaselineBelowMiddle = 0.36f;
// Scripts from here up are written without spaces for the most part, so a line may end after each
// such character.
constexpr char32_t kFirstIdeograph = 0x2E80;

// A letter or a picture in a line.
struct Sort {
  char32_t code = 0;
  // Null for pictures, control characters and letters that failed to load; these draw no outline.
  FT_Face face = nullptr;
  const Cutout* picture = nullptr;
  float width = 0;

  // A line may break after such a sort, so a word is what follows the last of them.
  bool EndsWord() const { return picture || code == ' ' || code >= kFirstIdeograph; }
};

struct SetLine {
  std::vector<Sort> sorts;

  float Width() const {
    float width = 0;
    for (const Sort& sort : sorts) width += sort.width;
    return width;
  }
  // A picture taller than the text raises its whole line; an empty line keeps the height of plain
  // text.
  float Height(float letterSize) const {
    float height = letterSize * kLineHeight;
    for (const Sort& sort : sorts) height = std::max(height, sort.picture ? sort.picture->Area.Height : 0);
    return height;
  }
  // Gives up the word that it has begun, unless that is all it has.
  SetLine TakeLastWord() {
    // The base of the reverse iterator is the sort after the last one that ends a word. In "ab cd"
    // that is "c": "cd" moves on, and the space before it is dropped, which leaves "ab".
    const auto start = std::find_if(sorts.rbegin(), sorts.rend(), [](const Sort& it) { return it.EndsWord(); }).base();
    // With no earlier place to break, the line stays as it is and the long word is split where it
    // overflows.
    if (start == sorts.begin()) return {};
    SetLine word{{start, sorts.end()}};
    sorts.erase(start, sorts.end());
    if (sorts.back().code == ' ') sorts.pop_back();
    return word;
  }
};

// With a width of 50 and sorts of 10, "ab cdef" overflows at "e": the first line becomes "ab",
// "cd" moves down, and "e" and "f" join it there.
std::vector<SetLine> BreakLines(const std::vector<Sort>& sorts, const DrawItem& item) {
  std::vector<SetLine> lines(1);
  float width = 0;
  for (const Sort& sort : sorts) {
    // A sort wider than the item still goes on an empty line, as width is then 0; otherwise it
    // would push an empty line ahead of itself.
    const bool overflows = item.Letters.Wrap && width > 0 && width + sort.width > item.Size.X;
    if (overflows || sort.code == '\n') {
      // After a newline, or before a sort that ends a word itself, nothing is carried over. Only a
      // letter inside a word pulls the word's beginning along.
      lines.push_back(sort.code == '\n' || sort.EndsWord() ? SetLine() : lines.back().TakeLastWord());
      width = lines.back().Width();
      // The newline or space that made the break belongs to neither line. The width was taken anew
      // above, since a carried word already fills part of the line.
      if (sort.code == '\n' || sort.code == ' ') continue;
    }
    lines.back().sorts.push_back(sort);
    width += sort.width;
  }
  return lines;
}

// Fonts know curves with one control point, paths only those with two.
int AddConic(const FT_Vector* control, const FT_Vector* to, void* path) {
  auto* cr = static_cast<cairo_t*>(path);
  double x = 0, y = 0;
  cairo_get_current_point(cr, &x, &y);
  // The two control points lie two thirds of the way from each end to the single one. From 0 to 60
  // with the control at 30 they are 20 and 40.
  const auto towards = [](double end, double control) { return (end + 2 * control) / 3; };
  cairo_curve_to(cr, towards(x, control->x), towards(y, control->y), towards(to->x, control->x),
                 towards(to->y, control->y), to->x, to->y);
  // Anything but 0 would stop FreeType's walk through the outline.
  return 0;
}

// The outline is loaded again here because a face holds one glyph at a time, and measuring later
// letters has replaced it.
void AddLetter(cairo_t* cr, const Sort& sort, Vector2 baseline, float size) {
  static constexpr FT_Outline_Funcs kSteps{
      [](const FT_Vector* to, void* path) { return cairo_move_to(static_cast<cairo_t*>(path), to->x, to->y), 0; },
      [](const FT_Vector* to, void* path) { return cairo_line_to(static_cast<cairo_t*>(path), to->x, to->y), 0; },
      AddConic,
      [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* path) {
        return cairo_curve_to(static_cast<cairo_t*>(path), a->x, a->y, b->x, b->y, to->x, to->y), 0;
      },
      0,
      0};
  if (FT_Load_Char(sort.face, sort.code, FT_LOAD_NO_SCALE) != 0) return;
  const double scale = double{size} / sort.face->units_per_EM;
  cairo_save(cr);
  cairo_translate(cr, baseline.X, baseline.Y);
  // Font units grow upwards and the item's downwards, hence the minus. With 1000 units to the em
  // and size 20, a point 500 units up lands 10 above the baseline.
  cairo_scale(cr, scale, -scale);
  FT_Outline_Decompose(&sort.face->glyph->outline, &kSteps, cr);
  // Cairo transforms points as they are added, so the path keeps its place when the matrix is
  // restored.
  cairo_restore(cr);
}

}  // namespace

class Typesetter::Faces {
 public:
  Faces() {
    if (FT_Init_FreeType(&library_) != 0) FailNotAvailable("Fonts");
  }
  // This closes the faces opened from the library too.
  ~Faces() { FT_Done_FreeType(library_); }

  Sort Letter(char32_t code, const TextLook& look) {
    // Control characters get no face and no width; the newline's code is still needed by
    // BreakLines.
    if (code < ' ') return {code};
    FT_Face face = Own(look.Face);
    // The choice is made for each letter, so one text can mix its own font with the built-in one.
    if (!face || FT_Get_Char_Index(face, code) == 0) face = BuiltIn();
    if (FT_Load_Char(face, code, FT_LOAD_NO_SCALE) != 0) return {code};
    // The unscaled advance is in font units: 500 of 1000 at size 20 gives a width of 10.
    return {code, face, nullptr, static_cast<float>(face->glyph->advance.x) * look.Size / face->units_per_EM};
  }

 private:
  FT_Face BuiltIn() {
    if (!builtIn_ && FT_New_Face(library_, kBuiltInFontFile, 0, &builtIn_) != 0) FailNotAvailable(kBuiltInFontFile);
    return builtIn_;
  }

  // None for what is no outline font.
  FT_Face Own(const Ref<Font>& font) {
    if (!Alive(font) || !font->Bytes()) return nullptr;
    const auto [entry, isNew] = own_.try_emplace(font.get());
    // A font that fails to open leaves a null entry, so it is not tried again for every letter.
    if (isNew) {
      const auto bytes = AsSpan(*font->Bytes());
      FT_New_Memory_Face(library_, bytes.data(), static_cast<FT_Long>(bytes.size()), 0, &entry->second);
    }
    return entry->second && FT_IS_SCALABLE(entry->second) ? entry->second : nullptr;
  }

  FT_Library library_ = nullptr;
  FT_Face builtIn_ = nullptr;
  std::map<const Font*, FT_Face> own_;
};

Typesetter::Typesetter() : faces_(std::make_unique<Faces>()) {}
Typesetter::~Typesetter() = default;

auto Typesetter::Set(const DrawItem& item, cairo_t* path) -> std::vector<PlacedPicture> {
  const TextLook& look = item.Letters;
  // Zero, infinite, NaN and negative sizes set nothing, not even the pictures.
  if (!std::isnormal(look.Size) || look.Size < 0) return {};
  std::vector<Sort> sorts;
  for (const TextRun& run : item.Runs) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(run.Letters.data());
    for (int32_t at = 0, end = static_cast<int32_t>(run.Letters.size()); at < end;) {
      UChar32 code = 0;
      // Moves `at` past one character; malformed bytes become U+FFFD instead of ending the text.
      U8_NEXT_OR_FFFD(bytes, at, end, code);
      sorts.push_back(faces_->Letter(static_cast<char32_t>(code), look));
    }
    // A run's picture follows its letters.
    if (run.Picture.Source) sorts.push_back({0, nullptr, &run.Picture, run.Picture.Area.Width});
  }

  const std::vector<SetLine> lines = BreakLines(sorts, item);
  float height = 0;
  for (const SetLine& line : lines) height += line.Height(look.Size);

  std::vector<PlacedPicture> pictures;
  // Alignment shares out the space left over: 0 is the top, 1 the bottom. Two lines of 25 in a
  // height of 100 at 0.5 start at 25. Text that is too high gives a negative rest and sticks out.
  float top = (item.Size.Y - height) * look.Align.Y;
  for (const SetLine& line : lines) {
    const float middle = top + line.Height(look.Size) / 2;
    float x = (item.Size.X - line.Width()) * look.Align.X;
    for (const Sort& sort : line.sorts) {
      if (sort.picture) pictures.push_back({*sort.picture, {x, middle - sort.picture->Area.Height / 2}});
      if (sort.face) AddLetter(path, sort, {x, middle + look.Size * kBaselineBelowMiddle}, look.Size);
      x += sort.width;
    }
    top += line.Height(look.Size);
  }
  return pictures;
}

}  // namespace QuarnCore::Engine
