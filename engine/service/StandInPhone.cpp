#include "engine/service/StandInPhone.h"

#include "engine/base/Format.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/io/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/service/Reply.h"
#include "engine/service/StandInKit.h"
#include "engine/text/TextGraphic.h"

namespace engine {

enum Permission { NeverAsked, Granted, Refused };
static constexpr const char* Publisher = "ZelShareManger";

struct ToastLife : Component { // destroys its object when the time is up
    double until = 0;
    void Update() override {
        if (Time::RealNow() >= until) Destroy(&Owner());
    }
};
CLASS(ToastLife, Base<Component>);

static PerGame<StandInPhone> one;

void Phone::Attach() { *one; }
Phone* Phone::Inst() { return StandInPhone::Inst(); }
StandInPhone* StandInPhone::Inst() { return one.Exists() ? &*one : nullptr; }

StandInPhone::StandInPhone() : before_(std::exchange(ThisDevice().platform, Platform::Android)) {}
StandInPhone::~StandInPhone() { ThisDevice().platform = before_; }

// ---- packages

std::optional<PackageInfo> StandInPhone::Package(const std::string& name) const {
    if (name != PackageName()) return {};
    return PackageInfo{name, "Tolvan", ThisDevice().applicationVersion, 1};
}

void StandInPhone::StartActivity(std::string package, std::string className) {
    started.push_back(package + "/" + className);
}

bool StandInPhone::OpenStorePage(std::string address, std::string market) {
    if (!hasStore) return false;
    started.push_back(market.empty() ? address : address + " " + market);
    StandInKit::Inst().Show("StorePage");
    return true;
}

void StandInPhone::Exit() { Game::Quit(); }

// ---- permissions

static std::string KeyOf(const std::string& permission) { return "phone." + permission; }

bool StandInPhone::HasPermission(const std::string& permission) const {
    return Preferences::GetInt(KeyOf(permission)) == Granted;
}
bool StandInPhone::WasRefused(const std::string& permission) const {
    return Preferences::GetInt(KeyOf(permission)) == Refused;
}

void StandInPhone::RequestPermissions(std::vector<std::string> permissions, int) {
    StandInKit& kit = StandInKit::Inst();
    kit.Confirm(Outcome::Success, kit.Texts()["Permission"], "Allow", [permissions](const Answer<>& answer) {
        for (const std::string& permission : permissions)
            Preferences::SetInt(KeyOf(permission), answer.outcome == Outcome::Success ? Granted : Refused);
        Preferences::Save();
    });
}

// ---- what it shows

void StandInPhone::Toast(std::string text, bool staysLong) {
    toasts.push_back(text);
    const auto looks = Assets::Load<Template>("ServiceToast");
    if (!looks) return;
    if (toast_) Destroy(toast_.get());
    toast_ = &looks->Copy();
    toast_->KeepOverScenes();
    StandInKit::Inst().Texts().SetFont(*toast_);
    toast_->Add<ToastLife>().until = Time::RealNow() + (staysLong ? 3.5 : 2);
    Checked(Checked(toast_->FindInTree("lbl_toast"))->Get<TextGraphic>())->SetText(std::move(text));
}

void StandInPhone::Ask(PhoneQuestion question, Action<int> pressed) {
    ShowServiceSheet(StandInKit::Inst().Texts(), question.title + "\n" + question.message, question.yes, question.no,
                     [pressed](bool yes) { pressed(yes ? YesButton : NoButton); });
}

void StandInPhone::CheckMemory() {
    if (watchesMemory_ && lowOnMemory) StandInKit::Message("MemoryCallback", "OnReceiveMemoryWarning", "low memory");
}

// ---- the publisher's activity

void StandInPhone::Login() {
    StandInKit::Message(Publisher, "OnLoginStart", "device");
    StandInKit::Inst().Login("publisher", [](const Answer<ChannelMember>& answer) {
        switch (answer.outcome) {
        case Outcome::Success: return StandInKit::Message(Publisher, "OnLoginSucess", answer.value.id);
        case Outcome::Cancel: return StandInKit::Message(Publisher, "OnLoginCannel", "");
        case Outcome::Failure: return StandInKit::Message(Publisher, "OnLoginError", answer.message);
        }
    });
}

void StandInPhone::LoginOut() {
    Reply("logout", ServiceScript::Inst().logout, nullptr, [](const Answer<>& answer) {
        StandInKit::Message(Publisher, answer.outcome == Outcome::Success ? "OnLoginOutSucess" : "OnLoginOutError",
                            answer.message);
    });
}

} // namespace engine
