#include "engine/text/Font.h"

#include "engine/base/Strings.h"
#include "engine/content/AssetSource.h"
#include "engine/text/Characters.h"
#include "engine/text/FontFile.h"

namespace engine {

static std::vector<std::string> FilesIn(std::string_view list) {
    std::vector<std::string> files;
    for (auto& line : Split(list, "\n"))
        if (std::string file = Trim(std::string_view(line).substr(0, line.find('#'))); !file.empty())
            files.push_back(file);
    return files;
}

// A bundle may contain the files that its font lists.
static Held<Font> LoadFont(const AssetFile& file) {
    if (file.source.Trusted()) return Font::Read(file.name, file.bytes);
    const std::string folder = file.path.substr(0, file.path.rfind('/') + 1);
    auto files = FilesIn(file.bytes);
    for (auto& name : files)
        if (std::string bytes; file.source.Read(folder + name, bytes)) name = FontFile::Adopt(std::move(bytes));
    return Font::Read(file.name, Join(files, "\n"));
}
ASSET_KIND(Font, ".font", LoadFont);

Held<Font> Font::Read(std::string name, std::string_view list) {
    auto font = MakeAsset<Font>(std::move(name));
    for (auto& file : FilesIn(list))
        if (FontFile* found = FontFile::Find(file)) font->files_.push_back(found);
    if (font->files_.empty()) return font;
    font->ascent_ = font->descent_ = font->lineHeight_ = 0;
    for (const FontFile* file : font->files_) { // a line has space for the letters of each
        font->ascent_ = std::max(font->ascent_, file->Ascent());
        font->descent_ = std::max(font->descent_, file->Descent());
        font->lineHeight_ = std::max({font->lineHeight_, file->LineHeight(), font->ascent_ + font->descent_});
    }
    return font;
}

// If a file lacks the wide yen sign, its normal one matches its digits better than another file's.
static uint32_t LetterIn(const FontFile& file, char32_t character) {
    const uint32_t letter = file.Letter(character);
    return letter || character != U'￥' ? letter : file.Letter(U'¥');
}

const Font::Letter& Font::Find(char32_t character) {
    auto [place, isNew] = letters_.try_emplace(character);
    Letter& letter = place->second;
    if (!isNew || IsInvisible(character)) return letter;
    for (const FontFile* file : files_) {
        letter.number = LetterIn(*file, character);
        if (letter.number) {
            letter.file = file;
            break;
        }
    }
    if (!letter.file && !files_.empty()) letter.file = files_[0]; // shows the box for a missing character
    letter.advance = letter.file ? letter.file->Advance(letter.number) : IsIdeographic(character) ? 1.0f : 0.5f;
    return letter;
}

} // namespace engine
