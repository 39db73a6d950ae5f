// Wraps texts in the tags of rich text: size, bold, italic, colour, material, pictures. Nothing is escaped.
//
//   namespace Rich = TolvanEngine::Extensions::RichTextExtension;
//   text = Rich::Red(count) + "/" + Rich::Size(needed, 18);
#pragma once
#include "game/Common.h"

namespace TolvanEngine::Extensions::RichTextExtension {

inline std::string Size(std::string_view text, int size) { return Format("<size={0}>{1}</size>", size, text); }
inline std::string Bold(std::string_view text) { return Format("<b>{0}</b>", text); }
inline std::string Italic(std::string_view text) { return Format("<i>{0}</i>", text); }
inline std::string Color(std::string_view text, std::string_view color) { // a name, or "#" and hex digits
    return Format("<color={0}>{1}</color>", color, text);
}
inline std::string Material(std::string_view text, int index) {
    return Format("<material={0}>{1}</material>", index, text);
}
inline std::string Quad(int index, int size, float x, float y, float width, float height) {
    return Format("<quad material={0} size={1} x={2} y={3} width={4} height={5} />", index, size, x, y, width, height);
}
inline std::string Quad(int size, float x, float y, float width, float height) {
    return Format("<quad size={0} x={1} y={2} width={3} height={4} />", size, x, y, width, height);
}

inline std::string Large(std::string_view text) { return Size(text, 30); }
inline std::string Middle(std::string_view text) { return Size(text, 22); }
inline std::string Small(std::string_view text) { return Size(text, 18); }

inline std::string Aqua(std::string_view text) { return Color(text, "#00ffffff"); }
inline std::string Black(std::string_view text) { return Color(text, "#000000ff"); }
inline std::string Blue(std::string_view text) { return Color(text, "#0000ffff"); }
inline std::string Brown(std::string_view text) { return Color(text, "#a52a2aff"); }
inline std::string Cyan(std::string_view text) { return Color(text, "#00ffffff"); }
inline std::string Darkblue(std::string_view text) { return Color(text, "#0000a0ff"); }
inline std::string Fuchsia(std::string_view text) { return Color(text, "#ff00ffff"); }
inline std::string Green(std::string_view text) { return Color(text, "#008000ff"); }
inline std::string Grey(std::string_view text) { return Color(text, "#808080ff"); }
inline std::string Lightblue(std::string_view text) { return Color(text, "#add8e6ff"); }
inline std::string Lime(std::string_view text) { return Color(text, "#00ff00ff"); }
inline std::string Magenta(std::string_view text) { return Color(text, "#ff00ffff"); }
inline std::string Maroon(std::string_view text) { return Color(text, "#800000ff"); }
inline std::string Navy(std::string_view text) { return Color(text, "#000080ff"); }
inline std::string Olive(std::string_view text) { return Color(text, "#808000ff"); }
inline std::string Orange(std::string_view text) { return Color(text, "#ffa500ff"); }
inline std::string Purple(std::string_view text) { return Color(text, "#800080ff"); }
inline std::string Red(std::string_view text) { return Color(text, "#ff0000ff"); }
inline std::string Silver(std::string_view text) { return Color(text, "#c0c0c0ff"); }
inline std::string Teal(std::string_view text) { return Color(text, "#008080ff"); }
inline std::string White(std::string_view text) { return Color(text, "#ffffffff"); }
inline std::string Yellow(std::string_view text) { return Color(text, "#ffff00ff"); }

inline std::string Label(std::string_view text) { return Middle(text); }
inline std::string MiniLabel(std::string_view text) { return Small(text); }
inline std::string LargeLabel(std::string_view text) { return Large(text); }
inline std::string BoldLabel(std::string_view text) { return Bold(Middle(text)); }
inline std::string MiniBoldLabel(std::string_view text) { return Bold(Small(text)); }
inline std::string LargeBoldLabel(std::string_view text) { return Bold(Large(text)); }
inline std::string WhiteLabel(std::string_view text) { return White(Label(text)); }
inline std::string WhiteMiniLabel(std::string_view text) { return White(MiniLabel(text)); }
inline std::string WhiteLargeLabel(std::string_view text) { return White(LargeLabel(text)); }
inline std::string WhiteBoldLabel(std::string_view text) { return White(BoldLabel(text)); }
inline std::string WhiteMiniBoldLabel(std::string_view text) { return White(MiniBoldLabel(text)); }
inline std::string WhiteLargeBoldLabel(std::string_view text) { return White(LargeBoldLabel(text)); }
inline std::string BlackLabel(std::string_view text) { return Black(Label(text)); }
inline std::string BlackMiniLabel(std::string_view text) { return Black(MiniLabel(text)); }
inline std::string BlackLargeLabel(std::string_view text) { return Black(LargeLabel(text)); }
inline std::string BlackBoldLabel(std::string_view text) { return Black(BoldLabel(text)); }
inline std::string BlackMiniBoldLabel(std::string_view text) { return Black(MiniBoldLabel(text)); }
inline std::string BlackLargeBoldLabel(std::string_view text) { return Black(LargeBoldLabel(text)); }

} // namespace TolvanEngine::Extensions::RichTextExtension
