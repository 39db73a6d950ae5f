#include "engine/text/FontFile.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/base/Vector.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "engine/text/Characters.h"

#include <algorithm>
#include <cmath>
#include <map>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

namespace engine {

namespace {

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) LogError("No fonts: FreeType doesn't start");
        return made;
    }();
    return library;
}

std::map<std::string, std::string>& Adopted() { // FreeType reads from them for as long as the program runs
    static auto* files = new std::map<std::string, std::string>;
    return *files;
}

std::string PathOf(const std::string& name) {
    static const auto* system = [] { // by name in lower case, since releases differ: "Semibold" and "SemiBold"
        auto* files = new std::map<std::string, std::string>;
        for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"})
            for (auto& path : ListFiles(folder, true)) files->emplace(ToLower(FileNameOf(path)), path);
        return files;
    }();
    if (std::string own = PathInside(GetFolders().builtIn + "/fonts", name); !own.empty() && FileExists(own))
        return own;
    auto found = system->find(ToLower(name));
    return found == system->end() ? "" : found->second;
}

// An outline as straight pieces, in pixels.
struct Pieces {
    struct Piece {
        Vector2 from, to;
    };
    std::vector<Piece> all;
    Vector2 pen, start;

    static Vector2 Point(const FT_Vector* v) { return {float(v->x) / 64, float(v->y) / 64}; }
    void LineTo(Vector2 to) {
        if (to.x != pen.x || to.y != pen.y) all.push_back({pen, to});
        pen = to;
    }
    void MoveTo(Vector2 to) {
        LineTo(start); // closes the previous shape
        pen = start = to;
    }
    // Enough pieces to keep the curve within 1/20 pixel; `bend` is how far its middle is from a straight line.
    static int Steps(float bend) { return std::clamp(int(std::ceil(std::sqrt(bend / 0.05f))), 1, 16); }

    static int Move(const FT_Vector* to, void* self) {
        static_cast<Pieces*>(self)->MoveTo(Point(to));
        return 0;
    }
    static int Line(const FT_Vector* to, void* self) {
        static_cast<Pieces*>(self)->LineTo(Point(to));
        return 0;
    }
    static int Conic(const FT_Vector* control, const FT_Vector* end, void* to) {
        auto& self = *static_cast<Pieces*>(to);
        Vector2 a = self.pen, b = Point(control), c = Point(end);
        int steps = Steps((a - b * 2 + c).Length() / 4);
        for (int i = 1; i <= steps; ++i) {
            float t = float(i) / float(steps), u = 1 - t;
            self.LineTo(a * (u * u) + b * (2 * u * t) + c * (t * t));
        }
        return 0;
    }
    static int Cubic(const FT_Vector* first, const FT_Vector* second, const FT_Vector* end, void* to) {
        auto& self = *static_cast<Pieces*>(to);
        Vector2 a = self.pen, b = Point(first), c = Point(second), d = Point(end);
        int steps = Steps(std::max((a - b * 2 + c).Length(), (b - c * 2 + d).Length()) * 0.75f);
        for (int i = 1; i <= steps; ++i) {
            float t = float(i) / float(steps), u = 1 - t;
            self.LineTo(a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t));
        }
        return 0;
    }
};

// Each piece of the outline is only compared with the pixels near it, so that a letter takes microseconds: a page of
// new characters must not delay the frame.
DistanceField Measure(const std::vector<Pieces::Piece>& pieces) {
    constexpr int reach = DistanceField::reach;
    Vector2 min = pieces[0].from, max = min;
    for (auto& piece : pieces) {
        min = {std::min(min.x, piece.to.x), std::min(min.y, piece.to.y)};
        max = {std::max(max.x, piece.to.x), std::max(max.y, piece.to.y)};
    }
    if (std::max(max.x - min.x, max.y - min.y) > 16 * DistanceField::em) return {}; // no letter; the file is damaged
    DistanceField field;
    field.left = int(std::floor(min.x)) - reach;
    field.bottom = int(std::floor(min.y)) - reach;
    field.width = int(std::ceil(max.x)) + reach - field.left;
    field.height = int(std::ceil(max.y)) + reach - field.bottom;
    int width = field.width, height = field.height;

    std::vector<float> squares(size_t(width) * size_t(height), float(reach * reach));
    std::vector<int8_t> turns(size_t(width + 1) * size_t(height)); // how the outline winds, where that changes
    Vector2 origin = {float(field.left) + 0.5f, float(field.bottom) + 0.5f}; // the first pixel's centre
    for (auto& piece : pieces) {
        // The next piece begins at exactly this `b`. Computed as `a + along`, it could differ by a rounding error, and
        // the outline's crossing of a row between the two pieces would be lost.
        Vector2 a = piece.from - origin, b = piece.to - origin, along = piece.to - piece.from;
        float perLength = 1 / (along.x * along.x + along.y * along.y);
        int left = std::max(int(std::ceil(std::min(a.x, b.x))) - reach, 0);
        int right = std::min(int(std::floor(std::max(a.x, b.x))) + reach, width - 1);
        int bottom = std::max(int(std::ceil(std::min(a.y, b.y))) - reach, 0);
        int top = std::min(int(std::floor(std::max(a.y, b.y))) + reach, height - 1);
        for (int y = bottom; y <= top; ++y) {
            float* row = &squares[size_t(y) * size_t(width)];
            float dy = float(y) - a.y;
            for (int x = left; x <= right; ++x) {
                float dx = float(x) - a.x;
                float part = std::min(std::max((dx * along.x + dy * along.y) * perLength, 0.0f), 1.0f);
                float ex = dx - along.x * part, ey = dy - along.y * part;
                row[x] = std::min(row[x], ex * ex + ey * ey);
            }
        }
        // For rows whose centres the piece crosses, everything to the right is on its other side.
        int first = int(std::ceil(std::min(a.y, b.y))), end = int(std::ceil(std::max(a.y, b.y)));
        for (int y = std::max(first, 0); y < std::min(end, height); ++y) {
            int x = std::clamp(int(std::ceil(a.x + along.x * (float(y) - a.y) / along.y)), 0, width);
            turns[size_t(y) * size_t(width + 1) + size_t(x)] += along.y > 0 ? 1 : -1;
        }
    }

    field.pixels.resize(squares.size());
    for (int y = 0; y < height; ++y) {
        int winding = 0;
        for (int x = 0; x < width; ++x) {
            winding += turns[size_t(y) * size_t(width + 1) + size_t(x)];
            size_t at = size_t(y) * size_t(width) + size_t(x);
            float distance = std::sqrt(squares[at]) * (winding ? 1.0f : -1.0f);
            field.pixels[at] = uint8_t(std::clamp(127.5f + distance * (127.5f / reach) + 0.5f, 0.0f, 255.0f));
        }
    }
    return field;
}

} // namespace

struct FontFile::Face {
    FT_Face face = nullptr;
    ~Face() {
        if (face) FT_Done_Face(face);
    }
};

FontFile::~FontFile() = default;

std::string FontFile::Adopt(std::string bytes) {
    const std::string name = Sha1Hex(bytes);
    return Adopted().try_emplace(name, std::move(bytes)).first->first;
}

FontFile* FontFile::Find(const std::string& name) {
    static auto* files = new std::map<std::string, std::unique_ptr<FontFile>>;
    auto [place, isNew] = files->try_emplace(name);
    if (!isNew) return place->second.get();

    const auto adopted = Adopted().find(name);
    const std::string* bytes = adopted == Adopted().end() ? nullptr : &adopted->second;
    const std::string path = bytes ? name : PathOf(name);
    std::unique_ptr<FontFile> file(new FontFile);
    file->face_ = std::make_unique<Face>();
    FT_Face& face = file->face_->face;
    if (path.empty()) {
        LogWarning("The font file {0} is missing; tools/packages.txt names the packages with fonts", name);
        return nullptr;
    }
    const auto open = [&] {
        if (!bytes) return FT_New_Face(Library(), path.c_str(), 0, &face);
        return FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(bytes->data()), FT_Long(bytes->size()), 0,
                                  &face);
    };
    if (!Library() || open() || !FT_IS_SCALABLE(face) || FT_Set_Pixel_Sizes(face, 0, DistanceField::em)) {
        LogWarning("The font file {0} can't be used", path);
        return nullptr;
    }
    float unit = 1 / float(face->units_per_EM);
    file->id_ = int(files->size());
    file->ascent_ = float(face->ascender) * unit;
    file->descent_ = -float(face->descender) * unit;
    file->lineHeight_ = float(face->height) * unit;
    place->second = std::move(file);
    return place->second.get();
}

uint32_t FontFile::Letter(char32_t character) const {
    const uint32_t letter = FT_Get_Char_Index(face_->face, character);
    if (!letter || IsBlank(character)) return letter;
    // Some files list characters without a shape, such as a Roman ten. They count as missing here.
    const bool loaded = !FT_Load_Glyph(face_->face, letter, FT_LOAD_NO_SCALE);
    return loaded && face_->face->glyph->outline.n_contours ? letter : 0;
}

float FontFile::Advance(uint32_t letter) const {
    FT_Fixed advance = 0;
    if (FT_Get_Advance(face_->face, letter, FT_LOAD_NO_SCALE, &advance)) return 0;
    return float(advance) / float(face_->face->units_per_EM);
}

DistanceField FontFile::Draw(uint32_t letter) const {
    FT_Face face = face_->face;
    if (FT_Load_Glyph(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
    Pieces pieces;
    FT_Outline_Funcs functions{&Pieces::Move, &Pieces::Line, &Pieces::Conic, &Pieces::Cubic, 0, 0};
    if (FT_Outline_Decompose(&face->glyph->outline, &functions, &pieces)) return {};
    pieces.LineTo(pieces.start);
    return pieces.all.empty() ? DistanceField() : Measure(pieces.all);
}

} // namespace engine
