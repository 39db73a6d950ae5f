// The base of the game's screens. It loads what a screen needs before it opens, and shows its background, music and
// title. docs/screens.md explains how to write a screen; Screen.h has shorthands for it.
#pragma once
#include "game/ui/stack/GUIScreen.h"

class AssetHolder;
class BaseNode;
class LoadEvent;
class MenuPanelMono;
struct GuidenoviceData;

class GUIScreenBaseMono : public TolvanEngine::GUIScreen {
public:
    using ScreenBase = GUIScreenBaseMono;

    // ---- what a screen says about itself
    virtual std::string BackgroundName() const; // a sprite; "" leaves the present one
    virtual std::string BGEffName() const;      // a template; "" leaves the present one
    virtual int TitleId() const;                // a word for the bar at the top, or 0
    virtual engine::Color BackgroundColorMask() const;
    virtual bool IsShowHome() const;      // the bar has a home button
    virtual int SysConfig_BGM_ID() const; // a row of the system settings that names music
    virtual std::vector<std::string> PreloadAssets() const;
    virtual void OnClickClose(); // the player goes back, by the bar or the back key
    virtual void CloseThis(SceneObject& button);
    virtual void CloseThis();
    virtual void PreloadAssetComplete(); // runs when all of PreloadAssets are loaded
    virtual void RegisterCallBack();     // register callbacks here; runs when the screen is made
    // The widget that a step of the guide refers to, if this screen has it.
    virtual bool GuideGetUI(const GuidenoviceData& step, Ref<SceneObject>& widget);

    // ---- for screens
    template <class Map> Ref<Map> GetNode(); // its widgets
    int GuideId() const;
    static MenuPanelMono* MenuPanel(); // null while it isn't open
    void SetMenuDefaultCoinShow();
    void UIGuideCheck(const Value::List& args = {});
    void GuideCheck();
    void SetBackGround();
    void ShowBackgroundAndMask();
    static void CheckLoadReady(Action<> action); // runs it once nothing is being loaded, even if this screen is gone
    void SortOrderParticle();
    void ShowGridAnimation(SceneObject& grid); // its children appear one after the other

    // ---- the way back: the screen that led here, and the tab it was on
    std::string LastResName() const; // "HomePanel" if none did
    void RemoveLastResName();
    int m_defaultTag() const;
    void RemoveDeaultTag();
    void SaveBackResName(const std::string& nextScreenResName, bool saveTag);
    void BackLastResName();
    int m_currentTag = 0;

    static bool isQuiting();

    // ---- its life
    void OnCreate() override;
    void Preload() override;
    void PreloadComplete() override;
    void OnOpening() override;
    void OnShowing() override;
    void OnRegainedTop() override;
    void onGUILayerTypeChanged(GUILayerType newLayer) override;
    void OnDestroy() override;
    void OnQuit() override;
    void PreloadAssetsLoadEnd(Ptr<LoadEvent> event);
    void UnloadPreloadAssets();

private:
    BaseNode* Widgets(BaseNode& (*make)(SceneObject&));
    Routine ShowGridItemRoutine(Ref<SceneObject> item);

    std::vector<std::string> m_PreloadAssetsLoading;
    int p_guideId = 0; // the help for this screen: 0 not looked for yet, -1 none
    Ref<BaseNode> p_m_node;
    std::vector<RoutineHandle> m_GridItemRoutines;
    std::vector<Ptr<AssetHolder>> m_Preload_AssetHolders;

public:
    using Private = MEMBERS(GUIScreenBaseMono, m_PreloadAssetsLoading, p_guideId, p_m_node, m_GridItemRoutines);
};

template <class Map> Ref<Map> GUIScreenBaseMono::GetNode() {
    return dynamic_cast<Map*>(Widgets([](SceneObject& object) -> BaseNode& { return Map::template Of<Map>(object); }));
}
