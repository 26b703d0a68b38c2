#include "game/garage/library/list.h"

#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_roles.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/top_bar.h"
#include "game/data/library_transactions.h"
#include "game/data/progress/equipments.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

#include <algorithm>

COMPONENT(Garage_UI_Library_Equipment_But)
COMPONENT(Garage_UI_Library_InfoPanel)
COMPONENT(Garage_UI_Library_Equipment_Category)
COMPONENT(Garage_UI_Library)

namespace {
constexpr size_t TilesInLine = 3;

/// Returns the Roman numeral at the end of a name: "II" for "Crawler II". Empty if there is none.
std::string NumeralIn(const std::string& name) {
    const size_t space = name.find_last_of(' ');
    return space != std::string::npos && name.find_first_not_of("IVX", space + 1) == std::string::npos ? name.substr(space + 1) : "";
}
}

void Garage_UI_Library_Equipment_But::Init(LibraryEntry entry) {
    _entry = entry;
    Get<Button>()->onClick.Add(*this, [this] { onPress(); });
    ReInitBtnState();
}

void Garage_UI_Library_Equipment_But::ReInitBtnState(bool isActive) {
    const bool isOpen = _entry.IsOpen();
    if (isOpen) {
        Pictures::Show(*Ico, _entry.Picture());
        _numeral->SetText(NumeralIn(Localizator::ByKey(_entry.Name())));
    }
    // An eye tells that the enemy has to be met, not beaten.
    Progress->SetText(Format("{}{}/{}", _entry.IsEnemy() ? "<icon=eye> " : "", _entry.Count(), _entry.CountForOpen()));
    auto& look = *Get<Animator>();
    look.SetBool("is_LOCKED", !isOpen);
    look.SetBool("is_ACTIVE", isOpen && isActive);
    look.SetBool("is_MARKED", _entry.HasReward());
}

void Garage_UI_Library_InfoPanel::Show(const LibraryEntry& entry, const Transform& line) {
    _entry = entry;
    txtCaption->SetText(Localizator::ByKey(entry.Name()));
    txtDescription->SetText(Localizator::ByKey(entry.Description()));
    // `Count` includes items that have been merged since; this counts what the player has now.
    const int count = entry.IsEnemy() ? entry.Count() : int(Progress::equipments().GetElemsBy(entry.kind, entry.id).size());
    txtCount->SetText(Localizator::ByKey(entry.IsEnemy() ? "LIBRARY_MET" : "LIBRARY_OWNED", std::to_string(count)));
    txtCount->Object().SetActive(count > 0 || !entry.IsEnemy()); // the driving lesson's invaders are known, but not counted
    ShowReward();
    Transform& own = GetTransform();
    own.SetSiblingIndex(line.SiblingIndex() + (line.SiblingIndex() < own.SiblingIndex() ? 1 : 0));
    Panel::Show();
}

void Garage_UI_Library_InfoPanel::ShowReward() {
    const Reward reward = LibraryTransactions::RewardOf(_entry.kind, _entry.id);
    Pictures::Show(*rewardIco, Rewards::PictureOf(reward));
    rewardCount->SetText("×" + std::to_string(reward.count));
    itemGetReward->SetActive(_entry.HasReward());
    itemUnloc->SetActive(!_entry.HasReward());
}

void Garage_UI_Library_InfoPanel::Getreward() {
    if (LibraryTransactions::TakeReward(_entry.kind, _entry.id) != Transaction::Result::Done) return;
    TopBar()->ReInitResources(false);
    ShowReward();
    onTaken();
}

void Garage_UI_Library_Equipment_Category::Init() {
    const auto entries = LibraryEntry::AllOf(_type);
    for (size_t i = 0; i < entries.size(); ++i) {
        Widget& line = i % TilesInLine == 0 ? lines.CreateNewItem() : *lines.GetAllElements().back();
        But& but = *Templates::Make("library/entry", &line.GetTransform())->Get<But>();
        but.Init(entries[i]);
        but.onPress.Add(*this, [this, &but] { Press(but); });
        _buts.push_back(&but);
    }
    txtCount->SetText(Format("{}/{}", std::ranges::count_if(entries, &LibraryEntry::IsOpen), entries.size()));
    infoPanel->onTaken.Add(*this, [this] {
        for (const auto& but : _buts) but->ReInitBtnState(but->Entry() == _current);
        onTaken();
    });
}

void Garage_UI_Library_Equipment_Category::Open(const LibraryEntry& entry) {
    _current = entry;
    for (const auto& but : _buts) {
        but->ReInitBtnState(but->Entry() == entry);
        if (but->Entry() == entry) infoPanel->Show(entry, *but->GetTransform().Parent());
    }
    if (!entry) infoPanel->Hide();
}

void Garage_UI_Library_Equipment_Category::Press(But& but) {
    const LibraryEntry entry = but.Entry();
    auto& list = *GetInParents<ScrollView>();
    const auto height = [&] { return (list.Get<Widget>()->CanvasTransform().Inverse() * but.Get<Widget>()->Center()).y; };
    const float before = height();
    if (!entry.IsOpen()) Sound::PlayOnce("event:/UI/ui_refuse");
    Open(entry.IsOpen() && entry != _current ? entry : LibraryEntry());
    onShow(_current);
    if (_current) return;
    Canvas::LayoutNow();
    list.SetOffset(list.Offset() + before - height()); // the tile stays where it was, even if an open entry above it has closed
}

bool Garage_UI_Library_Equipment_Category::PressReward() {
    const auto found = std::ranges::find_if(_buts, [](const auto& but) { return but->Entry().HasReward(); });
    if (found == _buts.end()) return false;
    if (!_showed) HideButtonPress();
    if ((*found)->Entry() != _current) Press(**found);
    return true;
}

void Garage_UI_Library_Equipment_Category::HideButtonPress() {
    _showed = !_showed;
    for (const auto& line : lines.GetAllElements()) line->Object().SetActive(_showed);
    roll->SetPicture(_showed ? "icon:minus" : "icon:plus");
    Open({});
}

std::pair<const Widget*, const Widget*> Garage_UI_Library_Equipment_Category::Opened() const {
    const auto found = std::ranges::find_if(_buts, [this](const auto& but) { return but->Entry() == _current; });
    if (found == _buts.end()) return {};
    return {(*found)->GetTransform().Parent()->Object().Get<Widget>(), infoPanel->Get<Widget>()};
}

void Garage_UI_Library::OnFirstFrame() {
    scroll->onBeginDrag.Add(*this, [this] { _scrollTo.reset(); });
    for (const auto& each : categories) {
        Category& category = *each;
        category.Init();
        category.onTaken.Add(*this, [this] { Start(ShowNext()); });
        category.onShow.Add(*this, [this, &category](LibraryEntry entry) {
            for (const auto& other : categories) // only one category can have an open entry
                if (other != &category) other->Open({});
            onShowEntry(entry);
            ScrollTo(category);
        });
    }
    if (!ShowReward()) categories.at(0)->PressFirst();
}

bool Garage_UI_Library::ShowReward() {
    return std::ranges::any_of(categories, [](const auto& category) { return category->PressReward(); });
}
Routine Garage_UI_Library::ShowNext() {
    co_await Seconds(0.1f);
    ShowReward();
}

void Garage_UI_Library::ScrollTo(const Category& category) {
    _scrollTo.reset();
    const auto [line, info] = category.Opened();
    if (!line) return;
    Canvas::LayoutNow();
    const Widget &content = *scroll->Content(), &view = *scroll->Get<Widget>();
    const auto fromTop = [&](const Widget& widget) {
        return content.Height() - (content.CanvasTransform().Inverse() * (widget.CanvasTransform() * Vec2{0, widget.Height()})).y;
    };
    constexpr float Gap = 16; // above each row: room for the badges of its tiles
    const float top = fromTop(*line) - Gap, bottom = fromTop(*info) + info->Height();
    const float offset = std::clamp(scroll->Offset(), std::min(bottom - view.Height(), top), top);
    float whole = offset == scroll->Offset() ? offset : top;
    const auto cutsHeading = [&](float edge) {
        return std::ranges::any_of(categories, [&](const auto& each) {
            const Widget& head = *each->Object().Find("Head")->template Get<Widget>();
            return edge > fromTop(head) && edge < fromTop(head) + head.Height();
        });
    };
    ForEachWidget(category.Object(), [&](const Widget& each) { // the edges of the list shouldn't cut a heading in two
        const float start = fromTop(each) - Gap;
        if (start >= offset && start < whole && !cutsHeading(start + view.Height())) whole = start;
    });
    _scrollTo = std::clamp(whole, 0.0f, scroll->Range());
}

void Garage_UI_Library::OnFrame() {
    if (!_scrollTo) return;
    const float distance = *_scrollTo - scroll->Offset();
    const bool isThere = std::abs(distance) < 1;
    scroll->SetOffset(isThere ? *_scrollTo : scroll->Offset() + distance * std::min(1.0f, Time::RealDelta() * 10));
    if (isThere) _scrollTo.reset();
}
