#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

/// Which part of an image its fill amount shows. The round ones begin at the top.
enum class ImageFill { None, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise, CounterClockwise };

/// A sprite over its rectangle, or without one a plain colour. A sprite with a border is drawn in nine slices, except
/// with a round fill.
class Image : public Graphic {
public:
    static void Describe(TypeBuilder<Image>& type);

    const std::shared_ptr<Sprite>& GetSprite() const { return m_Sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    /// Gives the element the sprite's own size.
    void SetNativeSize();
    /// Shrinks the picture along one side, round the pivot, to keep the sprite's proportions.
    void SetKeepAspect(bool keep);
    /// Multiplies the size of the sprite's border; 0 stretches the sprite as a whole.
    void SetBorderScale(float scale);

    ImageFill Fill() const { return m_Fill; }
    void SetFill(ImageFill fill);
    float FillAmount() const { return m_FillAmount; }
    /// Clamped to [0, 1]. Shows only with a fill.
    void SetFillAmount(float amount);

protected:
    void BuildMesh(UIMesh& mesh) override;
    Texture* GetTexture() const override { return m_Sprite.get(); }

private:
    Rect PictureRect() const;
    /// The part of `rect` that a straight fill shows.
    Rect FilledPart(Rect rect) const;
    void BuildSlices(UIMesh& mesh, const Rect& rect) const;
    void BuildSector(UIMesh& mesh, const Rect& rect) const;

    std::shared_ptr<Sprite> m_Sprite;
    ImageFill m_Fill = ImageFill::None;
    float m_FillAmount = 1;
    float m_BorderScale = 1;
    bool m_KeepAspect = false;
};

} // namespace Engine
