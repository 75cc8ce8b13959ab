#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {
class Image;
class RectTransform;
class Text;
} // namespace Engine

/// Marks a child of the boss bar's holder as a line or as a white trail.
class BloodBarItemTag : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<BloodBarItemTag>& type);

    bool m_isWhite = false;
};

/// The long bar of a top bar: lines of health that lie on each other, of which five images in five colours take turns.
/// It sorts and switches the lines; the top bar says which is current, and animates the fills.
class BossHealthView : public Engine::Component {
public:
    using ImageHandle = Engine::Handle<Engine::Image>;

    static void Describe(Engine::TypeBuilder<BossHealthView>& type);

    /// Sets up `count` lines of that fill, with line `pageIndex` current. For one line it only keeps the values.
    void SetData(int count, int pageIndex, float fill);
    /// A hit: takes a fresh `whiteImg`, sets the fill of the whole, and makes that line current.
    void SetSliderValue(float value, int pageIndex);
    /// Sets the bar of the boss stage, whose lines fill up and have no trail.
    void SetBossValue(float value, int pageIndex);

    /// Shows that many dividers; one fewer when some have to be made, since the first is their template.
    void MakeLines(int count);
    void AddHPLine(int count);
    /// An idle white trail, or a new one; shown and opaque.
    Engine::Image* GetCurWhiteImg();
    static bool AdjustIsWhite(const Engine::Component* image);
    /// Whether all children of the holder before that index are white trails.
    bool AdjustIsLastWhite(int siblingIndex) const;

    /// The trail of the latest hit, and the current line.
    ImageHandle whiteImg;
    ImageHandle curImg;
    /// The image of each line, shifted by `fixedNumb`; it grows as the five are used again.
    std::vector<ImageHandle> processImgs;
    /// How many lines are left. A template without it is a plain bar, which ignores hits.
    Engine::Handle<Engine::Text> bloodBarCountTxt;
    Engine::Handle<Engine::RectTransform> lineParent;
    ImageHandle line;
    /// The health of all lines together.
    ImageHandle bottomSliderImg;
    int totalCount = 0;
    /// From 0.
    int curIndex = NoLine;
    bool IsSingle = false;

protected:
    void OnAwake() override;

private:
    static constexpr int NoLine = std::numeric_limits<int>::min();
    static constexpr int Colours = 5;

    void ResetLines();
    void ChangeCur(int index);
    void BossStageChangeCur(int index);
    /// Shows the lines after that position, each with a fresh fill.
    void ShowLinesAfter(std::size_t position);
    /// Puts the trail under the current line, and the next colour under both.
    void SortUnderCurrent();
    /// Takes the topmost line to the bottom as a fresh one; false when there is none.
    bool ReuseTopLine();
    Engine::Transform& Holder() const;

    /// How full a fresh line is.
    float defaultFill = 1;
    std::vector<ImageHandle> whiteImgs;
    /// Makes the last line take the fifth colour.
    int fixedNumb = 0;
    /// Numbers the names of new trails.
    int whiteImgIndexx = 7;
};
