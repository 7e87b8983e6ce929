#include "engine/font.h"

#include <SDL_ttf.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>

#include "engine/readingorder.h"
#include "host/files.h"
#include "host/log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// The size at which fonts are measured; large, so that whole pixels are exact enough.
constexpr int measuringPixels = 512;

// The font for Russian gives its hard sign less room than it fills, and would draw the next letter into it.
constexpr char32_t hardSign = U'\u044A';

std::vector<fs::path> fontFolders() {
  std::vector<fs::path> folders{host::packagedFolder() / "font", "/usr/share/fonts", "/usr/local/share/fonts",
                                "/Library/Fonts", "C:/Windows/Fonts"};
  if (const char* home = std::getenv("HOME")) {
    folders.push_back(fs::path(home) / ".fonts");
    folders.push_back(fs::path(home) / ".local/share/fonts");
  }
  return folders;
}

// Where the font files are, looked for once in all folders.
const std::map<std::string, fs::path>& fontFiles() {
  static const std::map<std::string, fs::path> known = [] {
    std::map<std::string, fs::path> found;
    for (const fs::path& folder : fontFolders()) {
      std::error_code ignored;
      for (auto entry = fs::recursive_directory_iterator(
               folder, fs::directory_options::skip_permission_denied, ignored);
           !ignored && entry != fs::recursive_directory_iterator(); entry.increment(ignored)) {
        const auto extension = entry->path().extension();
        if (extension == ".ttf" || extension == ".otf" || extension == ".ttc") {
          found.emplace(entry->path().filename().string(), entry->path());
        }
      }
    }
    return found;
  }();
  return known;
}

// One font file, read when its first character is needed and opened at every size that was asked for.
class FontFile {
 public:
  explicit FontFile(std::string fileName) : name(std::move(fileName)) {}
  ~FontFile() {
    // The library is still there: it is never shut down.
    for (auto& [size, font] : sizes) TTF_CloseFont(font);
  }

  bool usable() {
    if (!tried) read();
    return measuring != nullptr;
  }
  bool has(char32_t character) {
    return usable() && TTF_GlyphIsProvided32(measuring, character) && !isBlankSyllable(character);
  }

  // Letters of some scripts change beside others.
  void writeAs(const char* newScript) {
    script = newScript;
    for (auto& [size, font] : sizes) {
      if (font) TTF_SetFontScriptName(font, script);
    }
  }

  // The way from this character to the next, as a share of the size.
  double advance(char32_t character) {
    const auto known = advances.find(character);
    if (known != advances.end()) return known->second;
    int left = 0, right = 0, way = 0;
    TTF_GlyphMetrics32(measuring, character, &left, &right, nullptr, nullptr, &way);
    if (character == hardSign) way = std::max(way, left + right);
    return advances[character] = way / double(measuringPixels);
  }

  // The length of a text, as a share of the size.
  double widthOf(const std::string& text) {
    int width = 0;
    TTF_SizeUTF8(measuring, text.c_str(), &width, nullptr);
    return width / double(measuringPixels);
  }

  TTF_Font* open(double pixels) {
    // Every size of the window asks for sizes of its own.
    constexpr size_t mostSizes = 40;
    if (sizes.size() > mostSizes) forgetSizes();
    // One point at so many dots an inch: the only way to sizes between whole pixels.
    const int dots = std::max(72, int(std::lround(pixels * 72)));
    auto& font = sizes[dots];
    if (!font) {
      font = TTF_OpenFontDPIRW(SDL_RWFromConstMem(data.data(), int(data.size())), 1, 1, dots, dots);
      if (font) TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
      if (font && script) TTF_SetFontScriptName(font, script);
    }
    return font;
  }

 private:
  void read() {
    tried = true;
    const auto file = fontFiles().find(name);
    if (file == fontFiles().end()) return;
    data = host::readFile(file->second).value_or("");
    measuring = open(measuringPixels);
    if (!measuring) host::KorvaxLog("font " + file->second.string() + " cannot be read: " + TTF_GetError());
  }
  // Some fonts claim all Korean syllables, but have no shape for the rare ones.
  bool isBlankSyllable(char32_t character) {
    if (character < 0xAC00 || character >= 0xD7A4) return false;
    int bottom = 0, top = 0;
    TTF_GlyphMetrics32(measuring, character, nullptr, nullptr, &bottom, &top, nullptr);
    return bottom == top;
  }
  void forgetSizes() {
    std::erase_if(sizes, [this](const auto& entry) {
      if (entry.second != measuring) TTF_CloseFont(entry.second);
      return entry.second != measuring;
    });
  }

  std::string name;
  const char* script = nullptr;
  bool tried = false;
  std::string data;
  std::map<int, TTF_Font*> sizes;
  TTF_Font* measuring = nullptr;
  std::unordered_map<char32_t, double> advances;
};

// The files that one font name stands for, first choice first.
class FontChain {
 public:
  explicit FontChain(const std::vector<std::string>& fileNames) {
    for (const std::string& name : fileNames) files.push_back(fileOf(name));
    const auto usable =
        std::find_if(files.begin(), files.end(), [](FontFile* file) { return file->usable(); });
    if (usable != files.end()) usual = *usable;
    if (usual != files[0]) {
      host::KorvaxLog("no font " + fileNames[0] + "; texts " +
                      (usual ? "use another font" : "stay invisible"));
    }
    static bool told = false;
    if (!usual && !std::exchange(told, true)) {
      std::cerr << "No font was found, so there are no words: install one, such as fonts-noto-core.\n";
    }
  }

  // The file that has the character, or the usual one; nullptr when no font was found at all.
  FontFile* fileFor(char32_t character) {
    if (character < 128 || !usual) return usual;
    const auto known = choices.find(character);
    if (known != choices.end()) return known->second;
    const auto has = [&](FontFile* file) { return file->has(character); };
    const auto chosen = std::ranges::find_if(files, has);
    return choices[character] = chosen == files.end() ? rareFileFor(character) : *chosen;
  }

 private:
  static FontFile* fileOf(const std::string& name) {
    static std::map<std::string, std::unique_ptr<FontFile>> files;
    auto& file = files[name];
    if (!file) file = std::make_unique<FontFile>(name);
    return file.get();
  }
  // Most scripts have a font of their own, and pictures among letters another one.
  FontFile* rareFileFor(char32_t character) const {
    for (const auto& [name, path] : fontFiles()) {
      const bool isRare =
          (name.starts_with("NotoSans") && name.ends_with("-Bold.ttf")) || name == "Symbola_hint.ttf";
      FontFile* file = isRare ? fileOf(name) : nullptr;
      if (!file || !file->has(character)) continue;
      UErrorCode status = U_ZERO_ERROR;
      const UScriptCode script = uscript_getScript(UChar32(character), &status);
      if (script > USCRIPT_INHERITED) file->writeAs(uscript_getShortName(script));
      return file;
    }
    return usual;
  }
  std::vector<FontFile*> files;
  FontFile* usual = nullptr;  // for plain letters
  std::unordered_map<char32_t, FontFile*> choices;
};

bool nameContains(const std::string& name, const char* word) {
  return name.find(word) != std::string::npos;
}

FontChain& chainFor(const std::string& font) {
  if (!TTF_WasInit()) TTF_Init();
  // Hebrew has its own font before the last one, which puts its points beside their letters.
  static FontChain regular({"Dosis-Bold.otf", "Play-Bold.ttf", "NotoSans-Bold.ttf", "NanumSquareRoundB.ttf",
                            "DroidSansFallbackFull.ttf", "NanumGothicBold.ttf", "NotoSansThai-Bold.ttf",
                            "NotoSansHebrew-Bold.ttf", "DejaVuSans-Bold.ttf"});
  static FontChain bold({"Dosis-ExtraBold.otf", "Play-Bold.ttf", "NotoSans-Bold.ttf", "NanumSquareRoundB.ttf",
                         "DroidSansFallbackFull.ttf", "NanumGothicBold.ttf", "NotoSansThai-Bold.ttf",
                         "NotoSansHebrew-Bold.ttf", "DejaVuSans-Bold.ttf"});
  static FontChain serif({"NotoSerif-Bold.ttf", "DroidSansFallbackFull.ttf", "NanumGothicBold.ttf",
                          "NotoSerifThai-Bold.ttf", "DejaVuSerif-Bold.ttf"});
  if (nameContains(font, "Serif")) return serif;
  return nameContains(font, "Bold") || nameContains(font, "BD") ? bold : regular;
}

// Characters that fill a square: a line may break before and after them. Korean, which parts at its blanks,
// has others.
bool isWide(char32_t character) {
  const bool korean = (character >= 0x3130 && character < 0x3190) || character >= 0xAC00;
  return (!korean && character >= 0x2E80 && character < 0xD7B0) ||
         (character >= 0xF900 && character < 0xFB00) || (character >= 0xFF00 && character < 0xFFE7) ||
         character >= 0x20000;
}

size_t utf8Length(char32_t character) {
  return character < 0x80 ? 1 : character < 0x800 ? 2 : character < 0x10000 ? 3 : 4;
}

void appendUtf8(std::string& text, char32_t character) {
  if (character < 0x80) {
    text += char(character);
  } else if (character < 0x800) {
    text += char(0xC0 | (character >> 6));
    text += char(0x80 | (character & 0x3F));
  } else if (character < 0x10000) {
    text += char(0xE0 | (character >> 12));
    text += char(0x80 | ((character >> 6) & 0x3F));
    text += char(0x80 | (character & 0x3F));
  } else {
    text += char(0xF0 | (character >> 18));
    text += char(0x80 | ((character >> 12) & 0x3F));
    text += char(0x80 | ((character >> 6) & 0x3F));
    text += char(0x80 | (character & 0x3F));
  }
}

// Which characters are digits of a time that runs, such as 1:23:45. Among words a full hour such as 21:00 is
// one of the day.
std::vector<bool> digitsOfClocks(const std::u32string& characters) {
  constexpr const char32_t* parts = U"0123456789:";
  std::vector<bool> found(characters.size());
  size_t end = 0;
  for (size_t first; (first = characters.find_first_of(parts, end)) != std::u32string::npos;) {
    end = std::min(characters.find_first_not_of(parts, first), characters.size());
    const std::u32string_view time = std::u32string_view(characters).substr(first, end - first);
    const size_t colon = time.find(U':', 1);
    const bool isAlone = time.size() == characters.size();
    if (colon >= time.size() - 1 || (!isAlone && time.substr(colon) == U":00")) continue;
    for (size_t index = first; index < end; ++index) found[index] = characters[index] != U':';
  }
  return found;
}

// Blanks, and the signs between words of every script.
bool isBetweenWords(char32_t character) {
  constexpr std::u32string_view signs =
      U" !\"'(),-./:;?\u00AB\u00BB\u2013\u2014\u2018\u2019\u201C\u201D\u2026";
  return signs.find(character) != std::u32string_view::npos;
}

// One that is drawn over or under the letter before it.
bool isMark(char32_t character) {
  return character >= 0x0300 && character < 0x0370;
}

// A character as it is drawn. Lengths are shares of the size.
struct Letter {
  char32_t character;
  FontFile* file;  // nullptr when no font was found at all
  double advance;  // to the next one
  double slack;    // of it, around a narrow digit of a clock
  bool ofClock;
  size_t start;  // in the text, in bytes
};

std::vector<Letter> lettersOf(const std::u32string& characters, FontChain& chain) {
  const auto widthOf = [](FontFile* file, char32_t character) {
    return file ? file->advance(character) : 0.55;
  };
  std::vector<Letter> letters;
  letters.reserve(characters.size());
  const std::vector<bool> ofClocks = digitsOfClocks(characters);
  size_t start = 0;
  for (size_t index = 0; index < characters.size(); ++index) {
    const char32_t character = characters[index];
    FontFile* file = chain.fileFor(character);
    // What stands between words has the font of the word before, so that they are drawn at once: pieces begin
    // at whole pixels, and the gaps would differ.
    FontFile* before = letters.empty() ? file : letters.back().file;
    if (before != file && isBetweenWords(character) && before->has(character)) file = before;
    // A mark finds its place over the letter before it only in a font that has both.
    if (before != file && isMark(character) && file->has(letters.back().character)) {
      letters.back().file = file;
      letters.back().advance = file->advance(letters.back().character);
    }
    const double width = widthOf(file, character);
    // The digits of a clock are equally wide, so that nothing trembles while it runs.
    const bool ofClock = ofClocks[index];
    const double advance = ofClock ? widthOf(file, U'0') : width;
    letters.push_back({character, file, advance, advance - width, ofClock, start});
    start += utf8Length(character);
  }
  return letters;
}

// Characters that are drawn at once. Lengths are shares of the size.
struct Run {
  FontFile* file;
  double start;
  std::string text = "";
  std::u32string characters = U"";
};
struct Runs {
  std::vector<Run> runs;
  double end = 0;
};

// Each begins where the one before has really ended: letters of one font move closer to each other.
Runs runsOf(std::string_view text, const std::string& font) {
  const std::vector<Letter> letters = lettersOf(fromLeftToRight(codePoints(text)), chainFor(font));
  Runs line;
  for (size_t from = 0, to = 0; from < letters.size(); from = to) {
    const Letter& first = letters[from];
    Run run{first.file, line.end + first.slack / 2};
    double length = 0;
    do {
      appendUtf8(run.text, letters[to].character);
      run.characters += letters[to].character;
      length += letters[to++].advance;
    } while (to < letters.size() && letters[to].file == first.file && !letters[to].ofClock &&
             !first.ofClock && letters[to - 1].character != hardSign);
    const bool isWhole = first.ofClock || !first.file || letters[to - 1].character == hardSign;
    // A mark over the letter before is wide itself, but takes no room.
    line.end += isWhole ? length : std::min(length, first.file->widthOf(run.text));
    line.runs.push_back(std::move(run));
  }
  return line;
}

TextLayout::Line lineOf(const std::vector<Letter>& letters, size_t from, size_t to, double size) {
  TextLayout::Line line{"", from < to ? letters[from].start : 0, 0};
  for (size_t index = from; index < to; ++index) {
    line.width += letters[index].advance * size;
    appendUtf8(line.text, letters[index].character);
  }
  return line;
}

// Puts one shape into another, at a shift, keeping the larger opacity.
void merge(Coverage& into, const Coverage& shape, int x) {
  for (int row = 0; row < shape.height; ++row) {
    for (int column = 0; column < shape.width; ++column) {
      uint8_t& target =
          into.alpha[size_t(row + shape.top - into.top) * into.width + column + shape.left + x - into.left];
      target = std::max(target, shape.alpha[size_t(row) * shape.width + column]);
    }
  }
}

// Characters that share a font, drawn at once.
Coverage drawRun(FontFile& file, const std::string& text, const std::u32string& characters, double pixels) {
  Coverage shape;
  TTF_Font* font = file.open(pixels);
  if (!font) return shape;
  SDL_Surface* surface = TTF_RenderUTF8_Blended(font, text.c_str(), SDL_Color{255, 255, 255, 255});
  if (!surface) return shape;
  int smallestX = 0;
  int largestY = TTF_FontAscent(font);
  TTF_GlyphMetrics32(font, characters[0], &smallestX, nullptr, nullptr, nullptr, nullptr);
  for (char32_t character : characters) {
    int top = 0;
    TTF_GlyphMetrics32(font, character, nullptr, nullptr, nullptr, &top, nullptr);
    largestY = std::max(largestY, top);
  }
  shape.left = std::min(0, smallestX);
  shape.top = -largestY;
  shape.width = surface->w;
  shape.height = surface->h;
  shape.alpha.resize(size_t(surface->w) * surface->h);
  for (int row = 0; row < surface->h; ++row) {
    const auto* pixel = reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(surface->pixels) +
                                                          size_t(row) * surface->pitch);
    for (int column = 0; column < surface->w; ++column) {
      shape.alpha[size_t(row) * surface->w + column] = uint8_t(pixel[column] >> 24);
    }
  }
  SDL_FreeSurface(surface);
  return shape;
}

// Whether a line may end between the two. Wide characters part anywhere, but not from the sign that closes or
// opens them. A blank stays at the end of its line.
bool mayPart(char32_t before, char32_t after) {
  constexpr std::u32string_view opening = U"([{\u201C\u2018\u3008\u300A\u300C\u300E\u3010\uFF08";
  constexpr std::u32string_view closing =
      U".,!?:;%)]}\u2026\u201D\u2019\u3001\u3002\u3009\u300B\u300D\u300F\u3011\uFF01\uFF09\uFF0C\uFF1A\uFF1F";
  if (after == U' ') return false;
  if (!isWide(before) && !isWide(after)) return before == U' ';
  return opening.find(before) == std::u32string_view::npos &&
         closing.find(after) == std::u32string_view::npos;
}

// Where the last line of a paragraph begins. A single word gets the word before it for company, if both are
// no longer than the line above was, which would not look short then.
size_t startWithCompany(const std::vector<Letter>& letters, size_t above, size_t start, size_t end) {
  const auto beginsWord = [&](size_t index) {
    return mayPart(letters[index - 1].character, letters[index].character);
  };
  const auto lengthOf = [&](size_t from, size_t to) {
    double length = 0;
    for (size_t index = from; index < to; ++index) length += letters[index].advance;
    return length;
  };
  if (!beginsWord(start)) return start;
  for (size_t index = start + 1; index < end; ++index) {
    if (beginsWord(index)) return start;
  }
  size_t company = start - 1;
  while (company > above && !beginsWord(company)) --company;
  const double last = lengthOf(company, end);
  size_t endAbove = start;
  while (endAbove > above && letters[endAbove - 1].character == U' ') --endAbove;
  const bool hasRoom = last <= lengthOf(above, endAbove);
  return hasRoom && lengthOf(above, company) > 0.75 * last ? company : start;
}

}  // namespace

std::u32string codePoints(std::string_view text) {
  std::u32string result;
  result.reserve(text.size());
  for (size_t index = 0; index < text.size();) {
    const auto first = uint8_t(text[index]);
    const size_t length = first < 0x80           ? 1
                          : (first >> 5) == 0x06 ? 2
                          : (first >> 4) == 0x0E ? 3
                          : (first >> 3) == 0x1E ? 4
                                                 : 0;
    char32_t character = length == 1 ? first : first & (0xFF >> (length + 1));
    bool sound = length > 0 && index + length <= text.size();
    for (size_t next = 1; sound && next < length; ++next) {
      const auto byte = uint8_t(text[index + next]);
      sound = (byte >> 6) == 0x02;
      character = (character << 6) | (byte & 0x3F);
    }
    sound = sound && length == utf8Length(character);
    // No font draws tabs and other control characters.
    const bool control = character < U' ' && character != U'\n';
    result += !sound ? U'?' : control ? U' ' : character;
    index += sound ? length : 1;
  }
  return result;
}

TextLayout layOutText(std::string_view text, const std::string& font, double size, double width) {
  FontChain& chain = chainFor(font);
  const std::u32string characters = codePoints(text);
  const std::vector<Letter> letters = lettersOf(characters, chain);
  TextLayout layout;
  layout.lineHeight = size * lineHeightShare;

  size_t lineStart = 0;
  size_t lastBreak = 0;  // where the present line may end
  double lineWidth = 0;
  std::optional<size_t> above;  // where the line before begins, in the same paragraph
  const auto lineTo = [&](size_t start, size_t end) {
    while (width > 0 && end > start && characters[end - 1] == U' ') --end;
    return lineOf(letters, start, end, size);
  };
  const auto finishParagraph = [&](size_t end) {
    const size_t start = above ? startWithCompany(letters, *above, lineStart, end) : lineStart;
    if (start < lineStart) layout.lines.back() = lineTo(*above, start);
    layout.lines.push_back(lineTo(start, end));
  };
  for (size_t index = 0; index < characters.size(); ++index) {
    const char32_t character = characters[index];
    if (character == U'\n') {
      finishParagraph(index);
      lineStart = lastBreak = index + 1;
      lineWidth = 0;
      above.reset();
      continue;
    }
    const double step = letters[index].advance * size;
    if (index > lineStart && mayPart(characters[index - 1], character)) lastBreak = index;
    // A blank at the end of a line needs no room; a word longer than the line breaks anywhere.
    while (width > 0 && lineWidth + step > width + 0.01 && character != U' ' && index > lineStart) {
      const bool splits = lastBreak <= lineStart;
      const size_t end = splits ? index : lastBreak;
      layout.splitsWord |= splits;
      layout.lines.push_back(lineTo(lineStart, end));
      above = lineStart;
      lineStart = lastBreak = end;
      lineWidth = 0;
      for (size_t moved = end; moved < index; ++moved) lineWidth += letters[moved].advance * size;
    }
    lineWidth += step;
  }
  finishParagraph(characters.size());
  for (const auto& line : layout.lines) layout.size.width = std::max(layout.size.width, line.width);
  layout.size.height = double(layout.lines.size()) * layout.lineHeight;
  return layout;
}

Coverage drawLine(std::string_view line, const std::string& font, double pixels) {
  struct Piece {
    Coverage shape;
    int x;
  };
  std::vector<Piece> pieces;
  for (const Run& run : runsOf(line, font).runs) {
    if (run.file)
      pieces.push_back(
          {drawRun(*run.file, run.text, run.characters, pixels), int(std::lround(run.start * pixels))});
  }

  if (pieces.size() == 1) return std::move(pieces[0].shape);
  Coverage whole;
  int right = 0;
  int bottom = 0;
  for (const Piece& piece : pieces) {
    whole.left = std::min(whole.left, piece.shape.left + piece.x);
    whole.top = std::min(whole.top, piece.shape.top);
    right = std::max(right, piece.shape.left + piece.x + piece.shape.width);
    bottom = std::max(bottom, piece.shape.top + piece.shape.height);
  }
  whole.width = right - whole.left;
  whole.height = bottom - whole.top;
  whole.alpha.resize(size_t(whole.width) * whole.height);
  for (const Piece& piece : pieces) merge(whole, piece.shape, piece.x);
  return whole;
}

double drawnWidth(std::string_view line, const std::string& font, double size) {
  return runsOf(line, font).end * size;
}

Coverage grow(const Coverage& shape, double radius) {
  const int reach = int(std::ceil(radius));
  Coverage grown{
      shape.left - reach, shape.top - reach, shape.width + 2 * reach, shape.height + 2 * reach, {}};
  grown.alpha.resize(size_t(grown.width) * grown.height);
  for (int dy = -reach; dy <= reach; ++dy) {
    for (int dx = -reach; dx <= reach; ++dx) {
      // Pixels at the rim of the disc count in part, which keeps the outline smooth.
      const int share = int(256 * std::clamp(radius + 0.5 - std::hypot(dx, dy), 0.0, 1.0));
      if (share == 0) continue;
      for (int row = 0; row < shape.height; ++row) {
        const uint8_t* from = &shape.alpha[size_t(row) * shape.width];
        uint8_t* to = &grown.alpha[size_t(row + reach + dy) * grown.width + reach + dx];
        for (int column = 0; column < shape.width; ++column) {
          to[column] = std::max(to[column], uint8_t((from[column] * share) >> 8));
        }
      }
    }
  }
  return grown;
}

}  // namespace engine
