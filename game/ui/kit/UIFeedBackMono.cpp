#include "game/ui/kit/UIFeedBackMono.h"

#include "game/facade/NotifyConst.h"

#include <algorithm>

using engine::Tween;

SCREEN(UIFeedBackMono, KEEPS(UIFeedBackMono, fblist));

void UIFeedBackMono::Start() {
    HOOK(this);
    on(NotifyConst::TIPS_UI_FEED_BACK, Tol::NotifyDelegate::Of<&UIFeedBackMono::FeedBackShow>(this));
}

void UIFeedBackMono::FeedBackShow(const Value::List& args) {
    HOOK(this, args);
    m_isShow = true;
    StopRoutines();
    StopAllResRoutine();
    GetTransform().SetAsLast();
    for (auto& tween : std::exchange(fblist, {})) tween.Complete();
    n.obj_sizer.show().Transform()->SetLocalScale({0, 1, 1}); // closed until `Show` opens it
    n.lbl_fbtex.hide().text(args.at(0).To<int>());
    StartRoutineSafeExt(Show());
}

Routine UIFeedBackMono::Show() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.01f);
    auto bar = n.obj_sizer.UIRect();
    auto inside = n.obj_fbwig.Transform();
    bar->SetLocalScale({1, 1, 1});
    inside->SetLocalScale({1, 0, 1});
    bar->SetSize({30, 64});
    fblist.push_back(Tween::Size(*bar, {500, 64}, 0.35f));
    co_await Seconds(0.35f);
    fblist.push_back(Tween::ScaleY(*inside, 1, 0.2f));
    co_await Seconds(0.2f);
    n.lbl_fbtex.show();
    // Long texts stay until they are read. By bytes, since wide letters take longer too.
    co_await Hide(std::max(0.8f, 0.05f * float(n.lbl_fbtex.text().size())));
}

Routine UIFeedBackMono::Hide(float hold) {
    HOOK_ROUTINE(this, hold);
    co_await Seconds(hold);
    n.lbl_fbtex.hide();
    fblist.push_back(Tween::ScaleX(*n.obj_sizer.UIRect(), 0, 0.2f).OnComplete({this, [this] { n.obj_sizer.hide(); }}));
    m_isShow = false;
}

bool UIFeedBackMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

// The back key must not close it, since it is opened only once.
bool UIFeedBackMono::isCheckTopShow() const {
    HOOK_RETURN(this);
    return false;
}
