// What surfaces are made of.
#pragma once
#include "engine/graphics/material.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/shader.h"
#include "engine/graphics/texture.h"
