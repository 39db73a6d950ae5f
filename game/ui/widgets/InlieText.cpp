#include "game/ui/widgets/InlieText.h"

#include "engine/base/Scan.h"
#include "engine/base/Strings.h"
#include "engine/input/PointerEvent.h"
#include "engine/object/Time.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

using engine::Mesh;

CLASS(SpriteAsset, Base<engine::DataAsset>, Member<&SpriteAsset::texSource>, Member<&SpriteAsset::listSpriteInfor>);
CLASS(SpriteGraphic, Base<engine::Graphic>, Member<&SpriteGraphic::m_spriteAsset>);
CLASS(InlieText, Base<engine::Text>, KEEPS(InlieText, onHrefClick, m_spriteGraphic, m_OutputText, iIndex, fTime),
      Implements<engine::ClickHandler>);

engine::Texture* SpriteGraphic::MainTexture() const { return m_spriteAsset ? m_spriteAsset->texSource.get() : nullptr; }

// ---- what the text contains

void InlieText::OnEnable() {
    alignByGeometry = true;
    if (!m_spriteGraphic) m_spriteGraphic = Owner().GetInChildren<SpriteGraphic>();
    Text::OnEnable();
}

void InlieText::SetVerticesDirty() {
    GetOutputText();
    FindPictures();
    Text::VerticesChanged();
}

void InlieText::GetOutputText() {
    m_HrefInfos.clear();
    m_OutputText.clear();
    size_t end = 0;
    for (auto& link : engine::FindLinks(text)) {
        m_OutputText += std::string_view(text).substr(end, link.at - end);
        m_OutputText += "<color=blue>";
        const int start = int(engine::Utf16Length(m_OutputText)), length = int(engine::Utf16Length(link.label));
        m_HrefInfos.push_back({start * 4, (start + length) * 4 - 1, std::string(link.target), {}});
        m_OutputText += link.label;
        m_OutputText += "</color>";
        end = link.at + link.text.size();
    }
    m_OutputText += std::string_view(text).substr(end);
}

void InlieText::FindPictures() {
    m_AnimSpiteTag.clear();
    if (!m_spriteGraphic || !m_spriteGraphic->m_spriteAsset) return;
    for (auto& quad : engine::FindQuads(m_OutputText)) {
        std::vector<SpriteTagInfor> frames;
        for (auto& sprite : m_spriteGraphic->m_spriteAsset->listSpriteInfor)
            if (sprite.name.find(quad.name) != std::string::npos)
                frames.push_back({sprite.name,
                                  int(engine::Utf16Length(std::string_view(m_OutputText).substr(0, quad.at))),
                                  {quad.size * quad.width, quad.size},
                                  int(engine::Utf16Length(quad.text))});
        if (!frames.empty()) m_AnimSpiteTag.push_back(std::move(frames));
    }
}

// ---- where it is

void InlieText::BuildMesh(Mesh& mesh) {
    Text::BuildMesh(mesh);
    m_AnimSpriteInfor.clear();
    for (auto& tag : m_AnimSpiteTag) {
        auto& placed = m_AnimSpriteInfor.emplace_back();
        if (mesh.vertices.size() >= size_t(tag[0].index + 1) * 4)
            for (auto& frame : tag) placed.push_back(CalcQuadTag(frame, mesh));
    }
    ShowFrame(0);
    FindLinkBoxes(mesh);
}

InlineSpriteInfor InlieText::CalcQuadTag(const SpriteTagInfor& tag, const Mesh& mesh) const {
    const Vector3 at = mesh.vertices[size_t(tag.index) * 4 + 3].position;
    const Vector3 right(tag.size.x, 0), up(0, tag.size.y);
    InlineSpriteInfor placed{at, {at, at + right + up, at + right, at + up}, {}};

    const SpriteAsset& sheet = *m_spriteGraphic->m_spriteAsset;
    if (!sheet.texSource) return placed;
    const auto& sprites = sheet.listSpriteInfor;
    const auto found = std::ranges::find(sprites, tag.name, &SpriteInfor::name);
    const engine::Rect& area = (found == sprites.end() ? sprites.front() : *found).rect;
    const float width = float(sheet.texSource->Width()), height = float(sheet.texSource->Height());
    const Vector2 from(area.x / width, area.y / height);
    const Vector2 to((area.x + area.width) / width, (area.y + area.height) / height);
    placed.uv[0] = from;
    placed.uv[1] = to;
    placed.uv[2] = {to.x, from.y};
    placed.uv[3] = {from.x, to.y};
    return placed;
}

void InlieText::ShowFrame(size_t frame) {
    listSprite.clear();
    for (auto& frames : m_AnimSpriteInfor)
        if (!frames.empty()) listSprite.push_back(frames[frame < frames.size() ? frame : 0]);
    DrawSprite();
}

void InlieText::DrawSprite() {
    if (!m_spriteGraphic) return;
    Mesh& mesh = m_spriteGraphic->mesh;
    mesh.Clear();
    for (const InlineSpriteInfor& shown : listSprite) {
        const auto k = uint32_t(mesh.vertices.size());
        for (int v = 0; v < 4; ++v)
            mesh.vertices.push_back({shown.vertices[v], shown.uv[v], m_spriteGraphic->color.Bytes()});
        mesh.indices.insert(mesh.indices.end(), {k, k + 1, k + 2, k + 1, k, k + 3});
    }
    m_spriteGraphic->UpdateMaterial();
}

void InlieText::Update() {
    fTime += engine::Time::Delta();
    if (fTime < 0.1f) return;
    if (!m_AnimSpriteInfor.empty()) ShowFrame(size_t(iIndex));
    fTime = 0;
    iIndex = (iIndex + 1) % AnimNum;
}

// ---- links

void InlieText::FindLinkBoxes(const Mesh& mesh) {
    for (HrefInfo& link : m_HrefInfos) {
        link.boxes.clear();
        if (size_t(link.startIndex) >= mesh.vertices.size()) continue;
        Vector2 from = mesh.vertices[size_t(link.startIndex)].position.XY(), to = from;
        auto store = [&] { link.boxes.push_back({from.x, from.y, to.x - from.x, to.y - from.y}); };
        for (int i = link.startIndex; i < link.endIndex && size_t(i) < mesh.vertices.size(); ++i) {
            const Vector2 corner = mesh.vertices[size_t(i)].position.XY();
            if (i % 4 == 0 && corner.y < from.y && corner.x < to.x - size / 2) { // a new line
                store();
                from = to = corner;
            }
            from = {std::min(from.x, corner.x), std::min(from.y, corner.y)};
            to = {std::max(to.x, corner.x), std::max(to.y, corner.y)};
        }
        store();
    }
}

void InlieText::OnPointerClick(engine::PointerEvent& event) {
    Vector2 at;
    if (!engine::Canvas::ScreenToLocal(Rect(), event.position, at)) return;
    for (auto& link : m_HrefInfos)
        for (auto& box : link.boxes)
            if (box.Contains(at)) return onHrefClick(std::string(link.name));
}
