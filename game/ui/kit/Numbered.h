// The widget of a map whose name has numbers in it. One that is missing reads as false.
//
//   Numbered(*GetNode<ExampanelNode>(), "lbl_name_dic_{0}", slot).text(name);
#pragma once
#include "game/ui/kit/BaseNode.h"

const UINode& Numbered(BaseNode& map, std::string_view pattern, int first, int second = 0);
