// A web page inside the game. The phone's own browser draws it over everything, within margins of the screen.
#pragma once
#include "engine/object/Component.h"

#include <string>

namespace engine {

class WebView : public Component {
public:
    static WebView& Attach(SceneObject& widget); // the existing one, or a new one

    struct Events {
        Action<std::string> message; // the page opened an address of the form "webview://..."
        Action<std::string> error, started, loaded;
    };
    virtual void Init(Events events) = 0;
    virtual void AddHeader(std::string name, std::string value) = 0;       // sent with each request
    virtual void SetMargins(int left, int top, int right, int bottom) = 0; // pixels
    virtual void Load(std::string address) = 0;
    virtual void SetVisible(bool visible) = 0;
};

} // namespace engine
