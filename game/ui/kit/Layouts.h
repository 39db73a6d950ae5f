// Stand-ins for templates that have no file. Each list of widgets that the game registers is enough to lay out a
// template in which every widget is found, so a new screen can be tried before it is drawn.
//
//   Layouts::Add("ShopPanel", "btn_close, lbl_title, spr_star_{0}, obj_offers:RecyclingList, :ShopPanelMono");
//
// The beginning of a name says what it is: lbl_ a text, btn_ a button, spr_ an image. A class after a colon decides
// that instead; without a name it goes onto the root. A name with {0} is built for 0 to 9. A template
// "ShopPanel.btn_close" or "widget.btn_close" takes the place of one widget. The others look as the templates
// `Undrawn...` of content/templates/kit/ say, where a text "$" becomes the widget's name in words.
#pragma once
#include "engine/content/Asset.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Template;
}

class Layouts {
public:
    // Several lists for one template are joined. The texts must stay in memory, as literals do.
    static bool Add(std::string_view templateName, std::string_view widgets);

    static std::vector<std::string> Names();                                    // of the templates, in order
    static std::vector<std::string> Widgets(std::string_view templateName);     // each name once, {0} filled in
    static engine::Held<engine::Template> Build(std::string_view templateName); // null for an unknown one
};
